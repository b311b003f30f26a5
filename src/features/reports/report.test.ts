/*
 * Checks how `viewerAddress` splits a report's address into fields, and which input it answers
 * with undefined.
 */
import { expect, it } from 'vitest'
import { viewerAddress } from './report'

/**
 * Cuts at the page's query, so the viewer's own base address plays no part; without an address the
 * result is undefined.
 */
const fields = (address = '') => address.split('/index?')[1]

it('hands a report to the viewer in two parts', () => {
  const address = viewerAddress('https://files.example/a/b.pdf?sign=1&lang=en')
  expect(address).toContain('#/pages/pdfviewer/index?')
  expect(fields(address)).toBe('url=https://files.example/a/b.pdf&sign=1&lang=en')
  expect(viewerAddress('https://files.example/a.pdf', 'preview-pdf')).toContain('#/pages/preview-pdf/index?')
})

it('shows nothing but web addresses, and none that reach beyond their field', () => {
  expect(viewerAddress('javascript:alert(1)')).toBeUndefined()
  expect(viewerAddress('')).toBeUndefined()
  expect(fields(viewerAddress('https://files.example/a&url=b c.pdf'))).toBe(
    'url=https://files.example/a%26url=b%20c.pdf',
  )
  // The space is `%20` by the time stray signs are escaped, so only the `%` without two hex digits
  // becomes `%25`.
  expect(fields(viewerAddress('https://files.example/50% off.pdf'))).toBe('url=https://files.example/50%25%20off.pdf')
})
