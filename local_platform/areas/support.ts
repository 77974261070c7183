/*
 * Answers the app's requests for help: the knowledge center, calls with the support team, letters
 * to it, and the client's resources. The handlers at the end filter or look up the constant lists
 * above them by the ids and parameters of the request. Categories, sections, articles and
 * attachments are tied together by id alone, so a change of an id must be made in each list that
 * refers to it. Calls are the one thing that members change here; they are kept per member through
 * `callsOf`. A failed lookup ends in `found`, which answers with a 404.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { SectionalChallengeDetail } from '@/modules/resource/content/covidContentService'
import type { Resource, ResourceCategory } from '@/modules/resource/resources/resourcesService'
import type {
  ArticleAttachment, KnowledgeCenterArticle, KnowledgeCenterCategory, KnowledgeCenterSection, OtherSupportContent,
  SupportAppointment,
} from '@/modules/support/supportService'
import moment from 'moment-timezone'
import type { SampleMember } from '../members'
import { Refusal, wordFor } from '../platform'
import type { Asked, Handlers, Platform } from '../platform'
import { bannerAddress, documentAddress, illustrationAddress, pictureAddress } from './files'

// The knowledge center

const categories: KnowledgeCenterCategory[] = [
  { id: 1, name: 'Your Benefits', description: 'What your plan covers, and how to use it' },
  { id: 2, name: 'Health Records', description: 'Connecting, reading and sharing your records' },
  { id: 3, name: 'Your Account', description: 'Signing in, passwords and privacy' },
  { id: 4, name: 'FAQs', description: 'What members ask most' },
  { id: 5, name: 'New Features' },
]
/**
 * `category_id` points to an entry of `categories`. A nested section names its parent in
 * `parent_section` and repeats the parent's category, because the handler compares both: sections
 * 22 and 23 lie in section 21 and carry its category 2.
 */
const sections: (KnowledgeCenterSection & { parent_section?: number })[] = [
  { id: 11, category_id: 1, name: 'My Benefits', description: 'Everything that comes with your membership' },
  { id: 21, category_id: 2, name: 'Connecting Your Records', description: 'From your doctors, hospitals and laboratories', has_nested_sections: true },
  { id: 22, category_id: 2, parent_section: 21, name: 'Patient Portals', description: 'Signing in, passwords and codes' },
  { id: 23, category_id: 2, parent_section: 21, name: 'Laboratories and Imaging Centers', description: 'Results that come from outside of your doctor’s practice' },
  { id: 31, category_id: 3, name: 'Signing In' },
  { id: 41, category_id: 4, name: 'Billing', description: 'Bills, payments and help with them' },
]
/**
 * Takes the request first and the entry second, so that the result can be handed to `map`. It
 * copies the entry, because the lists are shared by all requests and the name depends on the
 * request's headers.
 */
const named = (asked: Pick<Asked, 'headers'>) => <One extends { name: string }>(one: One) => ({ ...one, name: wordFor(asked, one.name) })
/**
 * Each paragraph is put into the body as HTML, so links and bold text in it work, and a literal
 * `<` or `&` would have to be escaped by whoever writes one. `name` and `title` are the same text.
 */
const article = (id: number, title: string, description: string, ...paragraphs: string[]): KnowledgeCenterArticle => ({
  id, title, name: title, description, body: paragraphs.map((text) => `<p>${text}</p>`).join(''),
})
/**
 * Keyed by section id. An article's id is its section's id with one more digit, so 212 is the
 * second article of section 21. A section without an entry, or an unknown one, gets an empty list
 * from the handler.
 */
const articles: Record<number, KnowledgeCenterArticle[]> = {
  11: [
    article(111, 'Your Yearly Checkup', 'Once a year, at no cost to you', 'Your plan pays for one checkup a year. <a href="/#/find-a-doctor/">Find a provider</a> and ask for a yearly checkup when you make the appointment.'),
    article(112, 'Help Between Visits', 'Someone to call, day and night', 'Nurses answer at <a href="tel:+12055550110">(205) 555-0110</a> at any hour. In an emergency, call 911.'),
    article(113, 'Glasses and Contact Lenses', 'What is paid, and how often', 'One pair of glasses or a year of contact lenses is covered up to $150. Take your <a href="#/id-cards/">insurance card</a> along.'),
  ],
  21: [
    article(211, 'Connect your doctor’s records', 'In about five minutes', 'Open <a href="/#/medical-record-connections/">Record Connections</a>, choose your doctor and sign in to their patient portal.', 'Your password goes to the portal alone.'),
    article(212, 'Why some results take a few days', 'What happens before you see them', 'Laboratories may send results only once a doctor has looked at them. <a href="https://www.orvia.example/results">Read more about results</a>.'),
    article(213, 'Who can see your records', 'You decide', 'Nobody but you, unless you share them with your <a href="/#/kinfold/">family and friends</a>.'),
  ],
  22: [article(221, 'A portal asks for a code', 'And where to find it', 'Most portals send it as a text message to the phone number that your doctor has.')],
  23: [article(231, 'Connect a laboratory', 'Without a doctor in between', 'Choose <b>Labs</b> on the page of your connections.')],
  31: [article(311, 'You forgot your password', 'How to choose a new one', 'Press <b>Forgot password?</b> where you log in. The link in our letter works for a day.')],
  41: [
    article(411, 'Why did I get two bills?', 'One from the doctor, one from the hospital', 'Doctors and hospitals often send their bills apart. Compare them with your <a href="/#/claim-detail/">claims</a>.'),
    article(412, 'Help with a bill', 'Paying over time', 'Write to <a href="mailto:billing@orvia.example">billing@orvia.example</a>, and we will find a way together.'),
  ],
}
/**
 * Keyed by article id, not by section. Articles that have no files are left out, and the handler
 * answers for them with an empty list.
 */
const attachments: Record<number, ArticleAttachment[]> = {
  111: [{ file_name: 'Checkup Checklist.pdf', content_type: 'application/pdf', content_url: documentAddress('Checkup Checklist') }],
  211: [
    { file_name: 'Where to Sign In.png', content_type: 'image/png', content_url: pictureAddress('Where to Sign In') },
    { file_name: 'Your Connections.jpeg', content_type: 'image/jpeg', content_url: pictureAddress('Your Connections') },
    { file_name: 'Portals We Know.pdf', content_type: 'application/pdf', content_url: documentAddress('Portals We Know') },
  ],
}
/**
 * Finds the text anywhere in title, description or body, regardless of case: "BILL" finds "Help
 * with a bill". The body is searched as HTML. An empty or missing text is contained in every
 * string, so the search then returns all articles.
 */
const isAbout = ({ body, description, title }: KnowledgeCenterArticle, text = '') =>
  [title, description, body].join(' ').toLowerCase().includes(text.toLowerCase())

// Other topics

const topics: OtherSupportContent = {
  support_text: '', show_modal: false,
  additional_support_page_content: [
    {
      heading: 'Bills and Payments', headingTopics: ['Understand a bill', 'Pay over time', 'Correct a mistake'], categoryId: [4],
      text: '<p>Call us Monday to Friday, 8 AM to 6 PM.</p>', phoneNumber: '2055550120', buttonText: 'Call Billing',
      emails: [{ emailId: 'billing@orvia.example', description: '<p>Tell us the number on your bill.</p>' }], emailButtonText: 'Email Billing',
    },
    {
      heading: 'Your Membership', headingTopics: ['New address', 'New family member'], categoryId: [3],
      text: '<p>We answer within a day.</p>', phoneNumber: '2055550121', buttonText: 'Call Membership',
      calls: '<p>From abroad: <a href="tel:+12055550122">+1 205 555 0122</a></p>', fax: '<p>(205) 555-0123</p>',
      extraInfo: 'Have your member number ready.',
    },
  ],
}

// Calls with the support team

const NEW_YORK = 'America/New_York'
/**
 * Office hours are counted in minutes from the start of the week, so a weekday's number times this
 * value is its midnight.
 */
const MINUTES_OF_A_DAY = 1440
/**
 * Five intervals from 9 AM to 5 PM. For weekday 1 that is 1440 + 540 = 1980 to 1440 + 1020 = 2460.
 */
const officeHours = [1, 2, 3, 4, 5].map((weekday) => ({
  start_time: weekday * MINUTES_OF_A_DAY + 9 * 60, end_time: weekday * MINUTES_OF_A_DAY + 17 * 60,
}))
/**
 * The list starts empty. The handlers push to it and splice it in place, so they depend on getting
 * the same array for the same member each time; a copy would lose the changes.
 */
const callsOf = (platform: Platform, member: SampleMember) => platform.own(member, 'support calls', (): SupportAppointment[] => [])

// The client's resources

const { COVID, PROGRAM } = OV_CONSTANTS.RESOURCE_TYPES
/**
 * `type` decides which request gets the category, and `id` is what `category` in `resources`
 * refers to.
 */
const resourceCategories: (ResourceCategory & { type: string })[] = [
  { id: 1, type: PROGRAM, title: 'Moving More', summary: 'Classes and groups near you', image: bannerAddress('sneaker-move') },
  { id: 2, type: COVID, title: 'Vaccines', summary: 'Where to get one, and when', image: bannerAddress('syringe') },
]
/**
 * A `category` of null means that the resource stands outside of the categories. `special` is
 * spread last, so it adds buttons and the like and could also replace a default such as `text`.
 */
const resource = (id: number, type: string, category: number | null, icon: string, title: string, summary: string, special: Partial<Resource>) => ({
  id, type, category, title, title_raw: title, summary, image: bannerAddress(icon), text: `${summary}.\nIt costs you nothing.`, ...special,
})
/**
 * Built anew for each request, because addresses of partner pages need the origin under which the
 * request came in. Buttons that stay in the app have a path from "/" and `is_internal_url`; the
 * others have a whole address.
 */
const resources = (origin: string) => [
  resource(1, PROGRAM, null, 'cigarette-slash', 'Quit Smoking', 'A coach who calls you', {
    button_text: 'Find Your Journey', button_text_raw: 'Find Your Journey', button_url: '/journeys/', is_internal_url: true,
  }),
  resource(2, PROGRAM, null, 'chats-circle', 'Talk to Somebody', 'Counselling by phone', {
    button_text: 'Visit the Website', button_text_raw: 'Visit the Website', button_url: `${origin}/partner/Counselling`, open_external_browser: true,
    phone_number: '+12055550130', phone_number_text: 'Call a Counselor', bottom_text: 'In an emergency, call 911.',
    image_body: illustrationAddress('headset'),
  }),
  resource(3, PROGRAM, 1, 'footprints', 'Walking Groups', 'Every Saturday morning', {
    button_text: 'See All Groups', button_text_raw: 'See All Groups', button_url: `${origin}/partner/Walking Groups`,
    extra_info: {
      button_urls: { iOS: { url: 'https://apps.example/walking', open_external_browser: true } }, button_texts: { iOS: 'Get the App' },
    },
  }),
  resource(4, COVID, null, 'test-tube', 'When to Test', 'And what to do with the result', {
    button_text: 'Find a Test', button_text_raw: 'Find a Test', button_url: '/find-a-doctor/', is_internal_url: true,
  }),
  resource(5, COVID, 2, 'syringe', 'Your Next Vaccine', 'For everybody from six months on', {
    button_text: 'Book a Vaccine', button_text_raw: 'Book a Vaccine', button_url: '/vaccine-doses/', is_internal_url: true,
  }),
]

/**
 * The content type has to fit the other fields: entries with `VIDEO` bring a `video_url`, the one
 * with `PICTURE` brings an `image`.
 */
const VIDEO = 1
const PICTURE = 3
/**
 * `unique_id` is the key by which a single entry is requested, so it must not occur twice: `find`
 * would return the first one only.
 */
const content: SectionalChallengeDetail[] = [
  {
    unique_id: 'covid-masks', name: 'How to Wear a Mask', teaser: 'It has to cover your nose', challenge_class: 'Protect Yourself',
    title: 'How to Wear a Mask', description: '<p>Wash your hands before you touch it.</p>', challenge_content_type: VIDEO,
    video_url: 'https://player.vimeo.com/video/204471', challenge_content: { video_transcript: '<p>Hold the mask by its loops.</p>' },
    content_provider: { disclaimer: 'This is no medical advice.', copyright_text: '© Orvia Health' },
  },
  {
    unique_id: 'covid-hands', name: 'Wash Your Hands', teaser: 'Twenty seconds are enough', challenge_class: 'Protect Yourself',
    title: 'Wash Your Hands', description: '<p>Soap does the work.</p>', challenge_content_type: VIDEO,
    video_url: 'https://www.youtube.com/embed/wash-hands',
  },
  {
    unique_id: 'covid-long', name: 'When You Stay Tired', teaser: 'Weeks after the illness', challenge_class: 'After the Illness',
    title: 'When You Stay Tired', description: '<p>Tell your doctor. <a href="/#/find-a-doctor/">Find a provider</a>.</p>',
    challenge_content_type: PICTURE, image: illustrationAddress('armchair'),
  },
]

/**
 * Turns a failed `find` into a 404 and otherwise returns the entry without `undefined` in its
 * type, so callers can use the result directly.
 */
function found<Entry>(entry: Entry | undefined) {
  if (!entry) throw new Refusal(404, { detail: 'Not found.' })
  return entry
}

export const support: Handlers = {
  support_email_category: {
    // Ids start at 1, one more than the index: "A question" is at index 1 and gets id 2.
    GET: () => ({
      category_choices: ['Something is broken', 'A question', 'An idea'].map((display_text, id) => ({ id: id + 1, display_text })),
    }),
  },
  support_email: {
    // The subject "refuse" brings up the error on purpose. Any other letter is accepted with an
    // empty answer and isn't kept.
    POST: ({ body }) => {
      if (body.subject === 'refuse') throw new Refusal(400, { data: { non_field_errors: ['You have written to us a moment ago.'] } })
    },
  },

  support_knowledge_center_categories: { GET: (asked) => ({ categories: { categories: categories.map(named(asked)) } }) },
  support_knowledge_center_sections: {
    // Without `parent_section` the `&&` yields undefined, which equals the missing field of a
    // top-level section. So category 2 alone returns section 21, and category 2 with parent 21
    // returns 22 and 23. Calling `Number` on the missing parameter would give NaN, which equals
    // nothing.
    GET: ({ headers, query }) => ({
      sections: {
        sections: sections.map(named({ headers })).filter(({ category_id, parent_section }) =>
          category_id === Number(query.category) && parent_section === (query.parent_section && Number(query.parent_section))),
      },
    }),
  },
  support_knowledge_center_articles: { GET: ({ query }) => ({ articles: { articles: articles[Number(query.section)] ?? [] } }) },
  support_knowledge_center_search: {
    // Searches across all sections. Number-like keys are enumerated in ascending order, so hits
    // come sorted by section id.
    GET: ({ query }) => ({ articles: { results: Object.values(articles).flat().filter((one) => isAbout(one, query.search)) } }),
  },
  'article_attachments.attachment': { GET: ({ ids: [id] }) => ({ attachments: attachments[Number(id)] ?? [] }) },

  support_schedule: { GET: () => ({ schedules: { schedules: [{ intervals: officeHours }] } }) },
  // The call at ten o'clock is always taken.
  support_schedule_check: {
    // The zone is given explicitly, so the result doesn't depend on where the server runs. The
    // text ends in New York's offset for that date: -05:00 in January, -04:00 in July.
    GET: ({ query }) => ({ events: { items: [{ start: { dateTime: moment.tz(`${query.calendar_date}T10:00`, NEW_YORK).format() } }] } }),
  },
  support_appointments: {
    // Returns the member's calls in the order in which they were made, not by time.
    GET: ({ member, platform }) => callsOf(platform, member),
    POST: ({ body, member, platform }) => {
      const calls = callsOf(platform, member)
      // Compares the start as text, so the app has to send the same moment in the same notation
      // for a clash to be noticed. The check also keeps `event_id` unique, since it is derived
      // from the start.
      if (calls.some(({ start }) => start === body.start)) throw new Refusal(400, { data: ['You have a call at this time.'] })
      calls.push({ event_id: `call-${String(body.start)}`, start: String(body.start) })
    },
  },
  support_appointments_remove: {
    DELETE: ({ ids: [id], member, platform }) => {
      const calls = callsOf(platform, member)
      // `found` has to come before `splice`: for an unknown id `indexOf` would return -1, and
      // `splice(-1, 1)` would remove the member's last call. With `found`, the request ends in a
      // 404 and the list stays as it is.
      calls.splice(calls.indexOf(found(calls.find(({ event_id }) => event_id === id))), 1)
    },
  },
  support_items: { GET: ({ member }) => ({ ...topics, show_modal: member.organisation === 'corwen' }) },

  resource_categories: { GET: ({ query }) => resourceCategories.filter(({ type }) => type === query.resource_type) },
  resources: {
    GET: ({ ids: [id], origin, query }) => {
      // With an id in the path, the filters of the query play no part. Ids arrive as text and are
      // numbers here, hence `Number`; text that is no number becomes NaN and ends in a 404.
      if (id) return found(resources(origin).find((one) => one.id === Number(id)))
      // Either the resources outside of all categories or those of one category, never both. For
      // the type `PROGRAM`, null gives resources 1 and 2, and category 1 gives resource 3.
      const wanted = query.get_no_category_resource === 'true' ? null : Number(query.category_id)
      return resources(origin).filter(({ category, type }) => type === query.resource_type && category === wanted)
    },
  },
  journeys_sectional_challenges: {
    // One route serves both requests: with an id the single entry or a 404, without one the whole
    // list.
    GET: ({ ids: [id] }) => id ? found(content.find(({ unique_id }) => unique_id === id)) : content,
  },
}
