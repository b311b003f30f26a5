import { t } from '@/locale'
import { dialogs } from '../dialogs'
import { mayUse } from './permission'

/**
 * Browsers and iPhones offer the camera in every file field. Android's container opens either the files or, with
 * `capture`, the camera: so the user is asked first.
 */
export function offerCamera() {
  let asked: HTMLInputElement | undefined
  document.addEventListener(
    'click',
    (event) => {
      const field = event.target
      if (!(field instanceof HTMLInputElement) || field.type !== 'file' || field === asked) return
      event.preventDefault()
      event.stopPropagation()
      void choose(field)
    },
    true,
  )

  async function choose(field: HTMLInputElement) {
    let camera: boolean
    do {
      const answer = await dialogs.confirm({
        content: t('page.phone.pictureFrom'),
        confirmText: t('page.phone.takePhoto'),
        cancelText: t('page.phone.chooseFile'),
      })
      camera = answer === 'confirm'
      if (answer === 'closed' || (camera && !(await mayUse('camera')))) return
      // a file field opens only right after a tap: asks again if the phone's permission dialog took too long
    } while (!navigator.userActivation.isActive)

    const { accept, multiple } = field
    if (camera) {
      Object.assign(field, { accept: 'image/*', multiple: false })
      field.setAttribute('capture', 'environment')
    }
    asked = field
    field.click()
    asked = undefined
    Object.assign(field, { accept, multiple })
    field.removeAttribute('capture')
  }
}
