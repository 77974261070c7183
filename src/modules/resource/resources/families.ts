import { OV_CONSTANTS } from '@/core/constants'

const { COVID, PROGRAM } = OV_CONSTANTS.RESOURCE_TYPES

const program = { type: PROGRAM, list: 'programs_resource_category_list', category: 'resource_category', detail: 'resource_detail' } as const
const covid = { type: COVID, list: 'covid_resource_category_list', category: 'covid_resource_category', detail: 'covid_resource' } as const

/** Programs and COVID-19 resources share their screens. The state's name tells them apart. */
export const familyOf = (state?: string) => state?.startsWith('covid') ? covid : program

export const NO_PICTURE = 'images/covid/covidDark.png'
