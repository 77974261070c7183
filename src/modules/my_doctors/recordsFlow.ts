import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { RouteParams } from '@/core/routes'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'

const { MEDICAL_RECORDS_TAB_KEY: [PROVIDERS, LABS] } = OV_CONSTANTS

/** To the screen from which the member set out to get their records. */
export function backToStart(wayBack: unknown, fallback: string, extra?: RouteParams) {
  const { commonUtils } = Orvia.services
  const { previousParams, state } = commonUtils.findFinalSuccessState(commonUtils.decodeParams(wayBack))
  void commonUtils.goBackToState(state ? previousParams ?? wayBack : undefined, fallback, extra, extra)
}

export const tabFor = (isLab?: boolean) => isLab ? LABS : PROVIDERS

/** Ids come as a list, as one, or as text from an address. */
export const idsOf = (value: unknown): number[] =>
  [value ?? []].flat().flatMap((one) => String(one).split(',')).map(Number).filter(Boolean)

/** Births and signatures have a day and no time, the same one wherever the member is. */
export const shownDay = (date?: string | null) => toDay(date)?.format('MM/DD/YYYY') ?? ''

/** Nothing for what the app tells of itself. */
export const failureOf = (error: unknown, text = 'An error occurred. Please contact us at [[email]]'): Markup | undefined =>
  Orvia.services.commonUtils.getExpectedExceptionStatusCodes().includes((error as ApiError).status) ? undefined : translateMarkup(text)
