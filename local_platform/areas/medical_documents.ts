/*
 * Keeps a list of medical documents for each member and answers the calls that list, add and share
 * them, plus a few small health program calls. The document handlers go through `documentsOf`,
 * which picks the starting list by the kind of member, and `find`, which turns an unknown id into
 * a 404. Adding and sharing change that list in place, so a later read depends on getting the same
 * array back. The biometrics call keeps nothing here; it checks the numbers and hands over to
 * `doneAt`.
 */
import type { MedicalDocument, MedicalDocumentShare } from '@/modules/my_health/medical_documents/medicalDocsService'
import { hundreds } from '../hundreds'
import { extentOf } from '../members'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { checkSharePassword } from '../secrets'
import { at, physicians, shownName } from '../world'
import { documentAddress, pictureAddress } from './files'
import { doneAt } from './journeys'

/** URLs of the real platform expire, and have a query that says so. */
const signed = (address: string) => `${address}?expires=3600`

const samples = (): MedicalDocument[] => [
  {
    id: 1, name: 'Hospital Discharge Letter', created_at: at(-8, '15:20'),
    document: signed(documentAddress('Hospital Discharge Letter')),
    shared_with: [{ first_name: 'Nora', last_name: 'Fenwick', relationship: 'Sister', email: 'nora@sample.test' }],
  },
  {
    id: 2, name: 'X-Ray of the Left Knee', created_at: at(-45),
    document: signed(pictureAddress('X-Ray of the Left Knee')), shared_with: [],
  },
  {
    id: 3, name: 'Letter to My Employer', created_at: at(-160), document: signed('/uploads/letter.docx'),
    shared_with: [],
  },
  {
    id: 4, name: 'Vaccination Card', created_at: at(-640), document: signed(pictureAddress('Vaccination Card')),
    shared_with: [],
  },
]
/**
 * Index 2, for example, gives id 3, the date `at(-6)` and the document `Letter 3`, so the list
 * runs from newest to oldest like the samples.
 */
const many = () => hundreds((index, _, last): MedicalDocument => ({
  id: index + 1, name: `Letter of Dr. ${last}`, created_at: at(-index * 3), document: signed(documentAddress(`Letter ${index + 1}`)), shared_with: [],
}))
const documentsOf = ({ member, platform }: Asked) =>
  platform.own(member, 'medical documents', () => member.hasHundreds ? many() : extentOf(member) === 'full' ? samples() : [])
/**
 * Ids are compared as text because one caller passes an id from the URL and the other one from a
 * request body.
 */
function find(asked: Asked, id?: unknown) {
  const found = documentsOf(asked).find((one) => String(one.id) === String(id))
  if (!found) throw new Refusal(404)
  return found
}

export const medicalDocuments: Handlers = {
  medical_docs_overview: {
    GET: (asked) => {
      if (asked.ids.length) return find(asked, asked.ids[0])
      const { from_date = '', search = '', to_date = '9999' } = asked.query
      // Dates are compared as text, which works for ISO timestamps. The defaults '' and '9999'
      // leave both ends open, and an empty search matches every name.
      return documentsOf(asked).filter(({ created_at, name }) =>
        created_at >= from_date && created_at <= to_date && name.toLowerCase().includes(search.toLowerCase()))
    },
  },
  medical_docs_add: {
    POST: (asked) => {
      const { document, name } = asked.body as { document?: string, name?: string }
      if (!document) throw new Refusal(400, { document: ['Choose a file.'] })
      const added: MedicalDocument = {
        id: asked.platform.newId(), name: name || 'Document', created_at: new Date().toISOString(), document: signed(document),
        shared_with: [],
      }
      // Goes to the front because the lists are kept newest first.
      documentsOf(asked).unshift(added)
      return added
    },
  },
  medical_doc_share: {
    GET: ({ ids }) => {
      if (ids[0] !== '1') throw new Refusal(404)
      return { first_name: 'Ada', last_name: 'Fenwick' }
    },
    POST: (asked) => {
      const { member_medical_doc, ...person } = asked.body as unknown as MedicalDocumentShare
      // Checked before the document is looked up, so sharing with oneself gives this field error
      // even for an unknown id.
      if (person.email === asked.member.email) throw new Refusal(400, { data: { email: ['This is your own address.'] } })
      // The `!` holds because the samples, the long list and added documents all start with a
      // `shared_with` array.
      find(asked, member_medical_doc).shared_with!.push(person)
    },
  },
  medical_doc_share_access: {
    POST: ({ body }) => {
      checkSharePassword(body.member_medical_doc_share_password)
      return { document: signed(documentAddress('Hospital Discharge Letter')) }
    },
  },

  dunmore_test_types: { GET: () => ({ ldl: 1, glucose: 5 }) },
  physical_affidavit_physician: { GET: () => ({ physician_name: shownName(physicians.ortiz) }) },
  submit_biometric: {
    POST: (asked) => {
      const { body } = asked
      const [waist] = body.vitals as { value: number }[]
      const results = body.test_results as { value: number }[]
      // A value that isn't a number gets a plain 400 without field texts; the texts below are for
      // a waist of 0.
      if ([waist!, ...results].some(({ value }) => typeof value !== 'number')) throw new Refusal(400)
      const isNone = ({ value }: { value: number }) => value === 0
      if (isNone(waist!)) {
        // `test_results` keeps one entry per result, so positions match the form: values 5 and 0
        // give an empty object, then an error.
        throw new Refusal(400, { data: {
          vitals: [{ value: ['The waist circumference can’t be 0.', 'Please measure again.'] }], fasting: ['Please check this answer.'],
          test_results: results.map((result) => isNone(result) ? { value: ['This can’t be 0.'] } : {}),
        } })
      }
      return doneAt(asked, '/dunmore-program-biometrics/')
    },
  },
}
