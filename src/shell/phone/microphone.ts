/** the best first: the speech service knows AAC best */
const TYPES = { 'audio/mp4;codecs=mp4a.40.2': 'm4a', 'audio/mp4': 'm4a', 'audio/webm': 'webm' } as const
type Type = keyof typeof TYPES

export interface Recording {
  /** ends it and gives what was heard */
  stop(): Promise<File>
  cancel(): void
}

/** Listens until it is told to stop. Fails without a microphone or the right to use it. */
export async function record(): Promise<Recording> {
  const sound = await navigator.mediaDevices.getUserMedia({ audio: { sampleRate: 16_000, channelCount: 1 } })
  const type = (Object.keys(TYPES) as Type[]).find((one) => MediaRecorder.isTypeSupported(one)) ?? 'audio/webm'
  const recorder = new MediaRecorder(sound, { mimeType: type })
  const parts: Blob[] = []
  recorder.ondataavailable = ({ data }) => parts.push(data)
  recorder.start()
  const end = () =>
    new Promise<void>((resolve) => {
      recorder.onstop = () => resolve()
      recorder.stop()
      for (const track of sound.getTracks()) track.stop()
    })
  return {
    async stop() {
      await end()
      return new File(parts, `${Date.now()}.${TYPES[type]}`, { type: type.split(';')[0] })
    },
    cancel: () => void end(),
  }
}
