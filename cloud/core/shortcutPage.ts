import { shortcutPictures } from '../../src/config/shortcutPictures'

/**
 * Stands in for the web page that puts a shortcut on the home screen of a phone: it takes the name, the picture and the
 * address that the entry is to have, so that the browser's own "Add to home screen" makes it.
 */
export const shortcutPage = `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Shortcut</title>
<style>body{font:17px/1.5 system-ui;margin:15vh auto;max-width:24rem;padding:0 2rem;text-align:center}img{width:96px;height:96px;border-radius:22px}</style>
<script>
const PICTURES = ${JSON.stringify(shortcutPictures)}
const ask = new URLSearchParams(location.search)
const id = ask.get('quickControlId')
const picture = '/static/shortcut/' + ((PICTURES.indexOf((ask.get('icon') || '').slice(5)) + 1) || 10) + '.png'
document.title = ask.get('title') || 'Velacor'
document.head.append(Object.assign(document.createElement('link'), { rel: 'apple-touch-icon', href: picture }))
addEventListener('DOMContentLoaded', () => {
  document.querySelector('img').src = picture
  document.querySelector('h1').textContent = document.title
  if (/^[0-9]+$/.test(id)) history.replaceState(null, '', '/?quickControlId=' + id)
})
</script></head><body><img alt=""><h1></h1><p>Open the menu of your browser and choose “Add to home screen”.</p><p>在浏览器菜单中选择“添加到主屏幕”。</p></body></html>`
