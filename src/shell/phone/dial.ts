/** Opens the phone's own dialler with the number in it; calling is one more tap there. */
export const dial = (number: string) => void (location.href = `tel:${number.replace(/[^\d+]/g, '')}`)
