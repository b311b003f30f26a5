/*
 * Checks that projecting there and back gives the same place, and that the tiles leave no hole in
 * the box.
 */
import { expect, test } from 'vitest'
import { tilesIn, toPoint, toSpot } from './mercator'

test('a point is found again on the map', () => {
  for (const [longitude, latitude] of [
    [9.99, 53.54],
    [120.17, 30.25],
    [-58.4, -34.6],
  ] as const) {
    const found = toPoint(toSpot(longitude, latitude))
    expect(found.longitude).toBeCloseTo(longitude, 9)
    expect(found.latitude).toBeCloseTo(latitude, 9)
  }
})

// 14.4 stretches the tiles of level 14; 20 and 30 lie beyond the nearest level, 18, whose tiles
// are enlarged instead.
test.each([2, 14, 14.4, 20, 30])('at zoom %d the tiles fill the box without a gap', (zoom) => {
  const [width, height] = [390, 500]
  const tiles = tilesIn(toSpot(9.99, 53.54), zoom, width, height, 18)
  const covers = (x: number, y: number) =>
    tiles.some(({ left, top, size }) => left <= x && x < left + size && top <= y && y < top + size)
  // Samples every 13 pixels.
  for (let x = 0; x < width; x += 13) for (let y = 0; y < height; y += 13) expect(covers(x, y), `${x} ${y}`).toBe(true)
  expect(tiles.length).toBeLessThan(30)
})
