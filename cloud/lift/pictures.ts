/*
 * Receives the pictures for a repair order, turning away callers without a session before the
 * files are looked at, and renames the links in the answer.
 */
import type { IncomingHttpHeaders } from 'node:http'
import { receiveAll } from '../certification'
import { findSession } from '../people'

export const REPAIR_PICTURES = '/apps-cloud-manager/v1/lift-app/device/uploadRepairPic'
/**
 * liftServiceOrder applies the same limit to an order.
 */
export const MOST_PICTURES = 9

/** Takes the pictures that somebody adds to an order for the repair of a lift. */
export async function receiveRepairPictures(
  body: Buffer,
  headers: IncomingHttpHeaders,
  language: 'en' | 'cn',
  centre: string,
) {
  if (!findSession(String(headers['sso-session'] ?? ''), centre))
    return {
      success: false,
      errorCode: 1001,
      errorMsg: language === 'cn' ? '登录已失效，请重新登录' : 'Your session is over. Please sign in again.',
    }
  const answer = await receiveAll(body, headers, language, MOST_PICTURES)
  // An answer without data is a refusal and is passed on unchanged.
  if (!('data' in answer)) return answer
  const data = answer.data.map(({ fileName, fileLink }) => ({ fileName, signatureUrl: fileLink }))
  return { ...answer, data }
}
