/*
 * Checks that the protocol decides what counts as a web page: "http" elsewhere in the text,
 * capitals or a leading blank change nothing, and a relative path is resolved against the base.
 */
import { expect, it } from 'vitest'
import { webAddress } from './webFrame'

it.each([
  ['https://a.example/x?a=1&b=2#c', 'https://a.example/x?a=1&b=2#c'],
  ['/help', 'https://app.example/help'],
  ['javascript:alert("http")', undefined],
  [' JaVaScRiPt:alert(1)//http://a.example', undefined],
  ['data:text/html,http', undefined],
  ['file:///etc/http', undefined],
  ['http://', undefined],
  ['', undefined],
  [undefined, undefined],
])('%s', (text, href) => expect(webAddress(text, 'https://app.example/')?.href).toBe(href))
