import { expect, test } from 'vitest'
import { readPayload } from './push'

test('only a readable message of a known type leads anywhere', () => {
  expect(readPayload('{"type":"FAULT_NOTIFY","tenantId":"1","projectId":"2"}')).toMatchObject({ projectId: '2' })
  for (const text of [undefined, '', 'x', 'null', '"text"', '{"type":"constructor"}', '{"type":"OTHER"}'])
    expect(readPayload(text), text).toBeUndefined()
})
