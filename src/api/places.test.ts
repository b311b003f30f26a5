/*
 * Checks how a district text is split, also where province and city are the same.
 */
import { expect, test } from 'vitest'
import { splitDistrict } from './places'

test.each([
  ['浙江省杭州市西湖区', '浙江省', '杭州市'],
  ['上海市浦东新区', '上海市', '上海市'],
  ['内蒙古自治区呼和浩特市新城区', '内蒙古自治区', '呼和浩特市'],
  ['Nordhafen', 'Nordhafen', 'Nordhafen'],
])('%s', (district, province, city) => {
  expect(splitDistrict(district)).toEqual({ province, city })
})
