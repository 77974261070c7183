import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'

/** An article or a video about COVID-19. */
export interface SectionalChallenge {
  unique_id: string
  name: string
  teaser?: string
  icon?: string | null
  /** The name of its section, which is also the heading. */
  challenge_class: string
}
/** Titles and texts may hold markup. */
export interface SectionalChallengeDetail extends SectionalChallenge {
  title?: string
  description?: string
  /** 1 is a video, 3 a picture. */
  challenge_content_type?: number
  video_url?: string | null
  challenge_content?: { video_transcript?: string | null } | null
  image?: string | null
  /** The client whose logo replaces a missing picture. */
  company?: string
  content_provider?: { logo?: string, disclaimer?: string, copyright_text?: string } | null
}

const { journeys_sectional_challenges } = OV_CONSTANTS.APIUrls.endpoints

export class CovidContentService {
  constructor(private services: Services) {}

  getContentList = () => this.services.Divurodarez.one(journeys_sectional_challenges).get<SectionalChallenge[] | null>().then(recordsOf)
  getContentDetails = (id: string) =>
    this.services.Divurodarez.one(journeys_sectional_challenges, id).inBackground().get<SectionalChallengeDetail>()
}

declare module '@/core/orvia' {
  interface Services { covidContentService: CovidContentService }
}
Orvia.service('covidContentService', (services) => new CovidContentService(services))
