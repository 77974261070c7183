import { OV_CONSTANTS } from '@/core/constants'
import { leadBack } from '@/core/openPage'
import type { PageName, RouteParams } from '@/core/routes'
import { router } from '@/core/router'
import { toDay } from '@/core/texts/days'
import { startOfFlow } from '@/core/wayBack'

const { MEDICAL_RECORDS_TAB_KEY: [PROVIDERS, LABS] } = OV_CONSTANTS

/** To the screen from which the member set out to get their records. */
export const backToStart = (fallback: PageName, extra?: RouteParams) =>
  void leadBack(fallback, {}, { to: startOfFlow() ?? {}, with: extra })

/** For the page after a form that was sent, which "Back" doesn't open again. Browsers have left it when "Back" closes its dialog. */
export const inPlaceOfForm = () => ({ replace: !router.globals.transition })

export const tabFor = (isLab?: boolean) => isLab ? LABS : PROVIDERS

/** Ids come as a list, as one, or as text from an address. */
export const idsOf = (value: unknown): number[] =>
  [value ?? []].flat().flatMap((one) => String(one).split(',')).map(Number).filter(Boolean)

/** Births and signatures have a day and no time, the same one wherever the member is. */
export const shownDay = (date?: string | null) => toDay(date)?.format('MM/DD/YYYY') ?? ''
