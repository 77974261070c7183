import type { Handlers } from '../platform'

export const payors: Handlers = {
  'payor_2FA.submit_code': { POST: () => ({}) },
}
