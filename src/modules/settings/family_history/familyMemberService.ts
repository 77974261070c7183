/*
 * Turns what the family pages need into REST requests: the tree and its members, the
 * questionnaires about diagnoses, and the choice of a relative. Methods build a path from the
 * configured endpoints and pass it to `#one`, or to `#part` for a request in the background. All
 * writing goes through `#one`, while most reading goes through `#part`. The class keeps no
 * answers, so callers have to load again after a change. Importing the module registers the
 * service.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { listOf } from '@/core/rest/listOf'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Choice } from '@/shared/records/choice'
import type {
  FamilyHistoryTree, FamilyMemberDetail, FamilyMemberEntry, FamilyMemberList, FamilyQuestionnaire, FamilyQuestionnaireAnswers,
  FamilySelectorChoice, FamilyTreeMember,
} from './familyMembers'

const { APIUrls: { endpoints } } = OV_CONSTANTS
const { family_history_tree: tree, invite_family_member: invitation } = endpoints

/** A member's relatives: their tree, their health, and the choice of one for a summary or visit. */
export class FamilyMemberService {
  constructor(private services: Services) {}
  /**
   * Reads the REST client at each call rather than when the service is created. The further
   * arguments become the rest of the path, after the endpoint.
   */
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** For requests whose failure the page shows itself. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  // The tree

  getRelationChoices = () => this.#part(endpoints.relation_choices).get<{ choices: Choice[] }>()
  /**
   * Unlike `getRelationChoices`, this isn't a background request.
   */
  getRelationTypeChoices = () => this.#one(endpoints.relation_type_choices).get<{ choices: Choice[] }>()
  getFamilyHistoryTree = () => this.#part(tree.base).get<FamilyHistoryTree>()
  getFamilyMemberDetail = (id: number) => this.#part(tree.base, id).get<FamilyMemberDetail>()
  /**
   * The answer carries the id of the new relative, which the methods below take.
   */
  inviteFamilyMember = (entry: FamilyMemberEntry) => this.#one(invitation.base).post<{ family_member_id: number }>(entry)
  updateFamilyMember = (entry: FamilyMemberEntry, id: number) => this.#one(endpoints.update_family_member, id).put(entry)
  deleteFamilyMember = ({ id }: { id: number }) => this.#one(tree.base, id).remove()
  /**
   * The path has three parts: for id 5, the tree's base, 5 and the `re_invite` endpoint.
   */
  reInviteFamilyMember = (id: number) => this.#one(tree.base, id, tree.re_invite).post()
  addFamilyMemberEmail = (id: number, body: { email: string }) => this.#one(endpoints.add_family_member_email, id).put(body)
  markHasNoFamily = () => this.#one(endpoints.mark_has_no_family).post()
  /**
   * The caller names the type of the answer; nothing checks it at run time.
   */
  getFamilyHistory = <T>(query?: object) => this.#one(endpoints.family_history).get<T>(query)

  // The relatives' diagnoses, entered by the member or, through a link, by the relatives themselves

  getInternalFamilyMemberQuestionnaire = (id: number) =>
    this.#part(invitation.base, id, invitation.invitation_questionnaire).get<FamilyQuestionnaire>()
  submitInternalFamilyMemberQuestionnaire = (id: number, answers: FamilyQuestionnaireAnswers) =>
    this.#one(invitation.base, id, invitation.invitation_questionnaire).post(answers)
  /**
   * Here two texts from the link identify the relative, in place of the numeric id that the
   * member's own pages use.
   */
  getFamilyMedicalQuestionnaire = (uid: string, fmid: string) =>
    this.#part(invitation.base, uid, fmid, invitation.invitation_questionnaire).forEverybody().get<FamilyQuestionnaire>()
  submitFamilyMedicalHistoryQuestionnaire = (uid: string, fmid: string, answers: FamilyQuestionnaireAnswers) =>
    this.#one(invitation.base, uid, fmid, invitation.invitation_questionnaire).forEverybody().post(answers)
  /**
   * Ends in another endpoint than the two methods for submitting above, and takes a body of any
   * shape.
   */
  submitFamilyMemberQuestionnaire = (id: number, body: object) =>
    this.#one(invitation.base, id, invitation.questionnaire).post(body)
  validateInvitedFamilyMember = (uid: string, id: string) => this.#one(invitation.base, uid, id, invitation.confirm).post()

  // Choosing a relative

  getFamilyMembers = () => this.#part(invitation.internal_survey_base).get<FamilyTreeMember[]>().then(listOf)
  getFamilyMemberList = () => this.#part(endpoints.family_member_list).get<FamilyMemberList>()
  /**
   * The answer may be null, so it passes through `recordsOf` before callers see it.
   */
  getFamilySelectorChoices = () => this.#part(endpoints.family_selector_choices).get<FamilySelectorChoice[] | null>().then(recordsOf)
  selectFamilyMember = (body: object) => this.#one(endpoints.family_selector).post(body)
}

/**
 * Adds the service to the shared interface, so that `services.familyMemberService` is typed
 * wherever services are handed out.
 */
declare module '@/core/orvia' {
  interface Services { familyMemberService: FamilyMemberService }
}
Orvia.service('familyMemberService', (services) => new FamilyMemberService(services))
