import { OV_CONSTANTS } from '@/core/constants'
import { leadBack } from '@/core/openPage'
import type { PageName, RouteParams } from '@/core/routes'
import { router } from '@/core/router'
import { startOfFlow } from '@/core/wayBack'

const { MEDICAL_RECORDS_TAB_KEY: [PROVIDERS, LABS] } = OV_CONSTANTS

/** Leads back to the screen where the member started to get their records. */
export const backToStart = (fallback: PageName, extra?: RouteParams) =>
  void leadBack(fallback, {}, { to: startOfFlow() ?? {}, with: extra })

/** The next page replaces a sent form, unless the browser's "Back" has left it already. */
export const inPlaceOfForm = () => ({ replace: !router.globals.transition })

export const tabFor = (isLab?: boolean) => isLab ? LABS : PROVIDERS

/** Accepts a list of ids, a single one, or a comma-separated query parameter. */
export const idsOf = (value: unknown): number[] =>
  [value ?? []].flat().flatMap((one) => String(one).split(',')).map(Number).filter(Boolean)
