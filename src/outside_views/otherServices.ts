import { Orvia } from '@/core/orvia'
import { AchievementService } from '@/modules/achievements/achievementService'
import { DodirUPIFactory } from '@/modules/my_health/connected_health/dodirUPIFactory'
import type { DodirUPIService } from '@/modules/my_health/connected_health/dodirUPIService'
import '@/modules/settings/family_member_survey/familyMemberSurveyFactory'
import { ProfileService } from '@/modules/settings/profile/profileService'
import { SupportService } from '@/modules/support/supportService'

const { services } = Orvia

/** Names of the flags "loading" and "failed". Each page uses one pair. */
const LOADING_FLAGS = [
  ['ajaxLoading', 'apiError'], ['ajaxLabsFinish', 'apiLabsError'], ['ajaxHealthTimelineFinish', 'apiHealthTimelineError'],
] as const
type PageFlags = Partial<Record<typeof LOADING_FLAGS[number][number], boolean>>

Object.assign(DodirUPIFactory.prototype, {
  medicalConsentRequiredApiSuccessCallBack(isRequired: boolean) { services.dodirUPIFactory.medicalSourceApprovalRequired = isRequired },

  async connectMedicalSource(...[onClose, onFinish, page = {}]: [...Parameters<DodirUPIService['setFunctionPointers']>, PageFlags?]) {
    const [loads, fails] = LOADING_FLAGS.find((flags) => flags.some((flag) => flag in page)) ?? LOADING_FLAGS[0]
    const { dodirUPIFactory, dodirUPIService } = services
    page[loads] = !page[loads]
    const hasConsent = await dodirUPIFactory.hasConsent().catch(() => {
      page[fails] = !page[fails]
      return false
    })
    page[loads] = !page[loads]
    if (!hasConsent) return
    dodirUPIService.setFunctionPointers(onClose, onFinish)
    dodirUPIService.humanConnect('medical')
  },
})

Object.assign(AchievementService.prototype, {
  /** The service has already put the cached picture addresses into these badges. */
  getCachedImagePromise: async (_name: string, _lifetime: number, _keeps: boolean, badges: { id: number, image?: string | null }[]) =>
    Object.fromEntries(badges.map(({ id, image }) => [id, image])),
})

Object.assign(SupportService.prototype, {
  setAnchorTagTargetAttribute<Article extends { body?: string } | null>(articles: Article[]) {
    for (const article of articles) if (article?.body) article.body = services.commonUtils.modifyDescription(article.body)
    return articles
  },
})

// These two have nothing left to do: the language comes with the profile, and drop-downs redraw themselves.
Object.assign(ProfileService.prototype, { clearUserLanguage() {} })
Object.assign(services.familyMemberSurveyFactory, { refreshDiseaseSelectpickers() {} })
