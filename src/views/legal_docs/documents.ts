/*
 * Maps each legal document to its title and to the template that shows it in each edition. A
 * lookup goes by document type first, then by edition, and falls back to `default` where there is
 * one. Editions may share a template, as Larkfield does with Orvia's cookie policy.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { TemplateKey } from '@/core/routes'

const { AMBRELL, BROOKHALE, LARKFIELD, ORVIA, PENDRA, VELMONT } = OV_CONSTANTS.THEME_NAME

/**
 * `templates` is partial because `default` is optional: type 3 has none, so an edition it doesn't
 * list gets no template, and whoever looks one up has to expect undefined. Editions in
 * `withPrevious` need both versions in their template.
 */
interface LegalDocument {
  title: string
  /** By edition. `default` is for all others. */
  templates: Partial<Record<string, TemplateKey>>
  /** Editions whose members may still read the previous version. Both versions are in the same template. */
  withPrevious: string[]
}

/** Keyed by the platform's document type. */
export const documents: Record<number, LegalDocument> = {
  1: {
    title: 'Terms of Service',
    templates: {
      [ORVIA]: 'termOfServiceOrvia', [VELMONT]: 'termOfServiceVelmont', [BROOKHALE]: 'termOfServiceBrookhale',
      [PENDRA]: 'termOfServicePendra', [LARKFIELD]: 'termOfServiceLarkfield', [AMBRELL]: 'termOfServiceAmbrell',
      ashmore_wellness: 'termOfServiceAw', default: 'termOfServiceDefault',
    },
    withPrevious: [ORVIA, VELMONT, BROOKHALE, PENDRA],
  },
  2: {
    title: 'Privacy Policy',
    templates: {
      [ORVIA]: 'privacyPolicyOrvia', [VELMONT]: 'privacyPolicyVelmont', [BROOKHALE]: 'privacyPolicyBrookhale',
      [PENDRA]: 'privacyPolicyPendra', [LARKFIELD]: 'privacyPolicyLarkfield', [AMBRELL]: 'privacyPolicyAmbrell',
      ashmore_wellness: 'privacyPolicyAw', default: 'privacyPolicyDefault',
    },
    withPrevious: [ORVIA, VELMONT, BROOKHALE, PENDRA],
  },
  3: {
    title: 'Cookies Policy',
    templates: {
      [ORVIA]: 'cookiePolicyOrvia', [VELMONT]: 'cookiePolicyVelmont', [BROOKHALE]: 'cookiePolicyBrookhale',
      [PENDRA]: 'cookiePolicyPendra', [LARKFIELD]: 'cookiePolicyOrvia', [AMBRELL]: 'cookiePolicyAmbrell',
      ashmore_wellness: 'cookiePolicyOrvia',
    },
    withPrevious: [VELMONT],
  },
}
