/*
 * Gathers the app's dialog templates into one record and opens any of them by key, at size
 * 'SIZE_400' unless the options say otherwise.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalOptions, PlainOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'

const templateUrls = { ...OV_CONSTANTS.templateUrls, ...OV_CONSTANTS.ui_statics.templateUrls }
/**
 * urgentModals is a nested group, so its keys are lifted to the top level; where a key occurs
 * twice, the urgent one wins.
 */
const { urgentModals, ...plain } = templateUrls
const samples = { ...plain, ...urgentModals }

/** Opens a dialog by the key of its template, with sample values. */
export const openSample = (
  template: keyof typeof samples, resolve: Record<string, unknown> = {}, options: Partial<ModalOptions> = {},
) => Orvia.services.modalService.open({ templateUrl: samples[template], size: 'SIZE_400', resolve, ...options } as PlainOptions)
