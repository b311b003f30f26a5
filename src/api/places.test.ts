import { expect, test } from 'vitest'
import { splitDistrict } from './places'

test.each([
  ['浙江省杭州市西湖区', '浙江省', '杭州市'],
  ['上海市浦东新区', '上海市', '上海市'],
  ['Nordhafen', '', ''],
])('%s', (district, province, city) => {
  expect(splitDistrict(district)).toEqual({ province, city })
})
