import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Choice } from '@/shared/records/choice'

export interface SupportEmailTicket { category: number, subject: string, detail: string }

export interface KnowledgeCenterCategory { id: number, name: string, description?: string }
export interface KnowledgeCenterSection {
  id: number
  name: string
  description?: string
  category_id: number
  /** The section holds further sections, besides articles. */
  has_nested_sections?: boolean
}
export interface KnowledgeCenterArticle {
  id: number
  title: string
  /** The article's name in the member's benefits and in analytics. */
  name: string
  description?: string
  /** Markup, with links into the app and out of it. */
  body?: string
}
export interface ArticleAttachment { file_name: string, content_type?: string | null, content_url: string }

/** An interval for each day of support from Monday on, in minutes since Sunday 0:00 in New York. */
export interface SupportSchedule { intervals: { start_time: number, end_time: number }[] }
/** A booked call, whose time isn't free any more. */
export interface SupportCalendarEvent { start: { dateTime: string } }
export interface SupportAppointment { event_id: string, start: string }
export interface SupportCallBooking {
  start: string
  end: string
  phone_number: string
  /** The member's message. */
  summary: string
  location: string
  appointment_type?: string
  event_id: string
}

export interface OtherSupportContent {
  /** If empty, the app's own text shows. */
  support_text?: string
  /** Entries open in a dialog instead of a page. */
  show_modal?: boolean
  additional_support_page_content?: OtherSupportItem[]
}
export interface OtherSupportItem {
  heading: string
  /** Markup, like `calls`, `fax` and the descriptions of `emails`. */
  text?: string
  headingTopics?: string[]
  /** Categories of the knowledge center. Only the first one is used. */
  categoryId?: number[]
  phoneNumber?: string
  buttonText?: string
  emails?: { emailId: string, description?: string }[]
  emailButtonText?: string
  calls?: string
  fax?: string
  extraInfo?: string
}

const { endpoints } = OV_CONSTANTS.APIUrls

/** Support by e-mail and phone, and the help articles. */
export class SupportService {
  constructor(private services: Services) {}

  /** Without error dialogs: the page shows the failure beside other ways to get help. */
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more).inBackground()

  getSupportEmailCategories = () =>
    this.#one(endpoints.support_email_category).get<{ category_choices: Choice[] }>()
      .then(({ category_choices }) => ({ category_choices: recordsOf(category_choices) }))
  sendSupportEmail = (ticket: SupportEmailTicket) => this.#one(endpoints.support_email).post(ticket)


  getCategories = () => this.#one(endpoints.support_knowledge_center_categories)
    .get<{ categories?: { categories: KnowledgeCenterCategory[] } | null }>()
    .then(({ categories }) => ({ categories: { categories: recordsOf(categories?.categories) } }))
  getSections = (category: number, parent_section?: number) => this.#one(endpoints.support_knowledge_center_sections)
    .get<{ sections?: { sections: KnowledgeCenterSection[] } | null }>({ category, parent_section })
    .then(({ sections }) => ({ sections: { sections: recordsOf(sections?.sections) } }))
  getArticlesBySection = (section: number) => this.#one(endpoints.support_knowledge_center_articles)
    .get<{ articles?: { articles: KnowledgeCenterArticle[] } | null }>({ section })
    .then(({ articles }) => ({ articles: { articles: recordsOf(articles?.articles) } }))
  searchArticles = (search: string) => this.#one(endpoints.support_knowledge_center_search)
    .get<{ articles?: { results: KnowledgeCenterArticle[] } | null }>({ search })
    .then(({ articles }) => ({ articles: { results: recordsOf(articles?.results) } }))
  getArticleAttachments(articleId: number) {
    const { base, attachment } = endpoints.article_attachments
    return this.#one(base, articleId, attachment).get<{ attachments: ArticleAttachment[] }>()
      .then(({ attachments }) => ({ attachments: recordsOf(attachments) }))
  }


  getSupportCalendar = () => this.#one(endpoints.support_schedule).get<{ schedules: { schedules: SupportSchedule[] } }>()
  checkExistingCalendarEvents = (calendar_date: string) => this.#one(endpoints.support_schedule_check)
    .get<{ events?: { items: SupportCalendarEvent[] } | null }>({ calendar_date })
    .then(({ events }) => ({ events: { items: recordsOf(events?.items) } }))
  getAppointments = () => this.#one(endpoints.support_appointments).get<SupportAppointment[]>().then(recordsOf)
  scheduleCall = (booking: SupportCallBooking) => this.#one(endpoints.support_appointments).post(booking)
  cancelAppointment = ({ event_id }: Pick<SupportAppointment, 'event_id'>) =>
    this.#one(endpoints.support_appointments_remove, event_id).remove()

  getOtherSupportItems = () => this.#one(endpoints.support_items).get<OtherSupportContent | null>({ new_response: true })
    .then((content) => content ?? {})
}

declare module '@/core/orvia' {
  interface Services { supportService: SupportService }
}
Orvia.service('supportService', (services) => new SupportService(services))
