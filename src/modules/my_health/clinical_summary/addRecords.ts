import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { noteInAddress } from '@/core/noteInAddress'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { router } from '@/core/router'
import type { Section } from '@/modules/kinfold/sectionPermissions'
import type { ModalOptions } from '@/shared/modal/modalService'
import type { AddType } from './summaryBlocks'

const { CLINICAL_SUMMARY_SCROLL_ID, MEDICATION_STATE, MODAL_FROM, templateUrls, TYPE_OF_MODAL } = OV_CONSTANTS

/** A dialog may close with the one that goes on, or with the provider's page to go to. */
interface DialogRequest {
  templateUrl: string
  controller?: string
  type?: AddType
  from?: string
  toState?: string
  toStateParams?: RouteParams
  currentState?: string
  currentStateParams?: RouteParams
  toStateExtraParams?: RouteParams
}
const isRequest = (result: unknown): result is DialogRequest => !!(result as DialogRequest | undefined)?.templateUrl

const ENTRY = { templateUrl: templateUrls.addClinicalDataModal, controller: 'AddClinicalDataModalCtrl' }
const DIALOGS: Partial<Record<AddType, typeof ENTRY>> = {
  diagnosis: { templateUrl: templateUrls.addEditDiagnosis, controller: 'addEditDiagnosisCtrl' },
  surgeries: { templateUrl: templateUrls.medicalHistoryQuiz, controller: 'MedicalHistoryQuizCtrl' },
  familyHealthHistory: { templateUrl: templateUrls.familyHealthHistory, controller: 'InviteFamilyMemberCtrl' },
}
const PHARMACY_SEARCH = { templateUrl: templateUrls.pharmaciesSearch, controller: 'PharmaciesSearchCtrl' }
/** What members need all rights to. */
const SECTIONS: Partial<Record<AddType, Section>> = {
  allergies: 'allergy', carePlans: 'carePlans', combinedSurgeryAndProcedures: 'procedure', diagnosis: 'diagnose', encounters: 'encounter',
  familyHealthHistory: 'familyHistory', historicalProcedure: 'procedure', immunization: 'immunization', medications: 'medication',
  surgeries: 'surgery', upcomingProcedure: 'procedure', vitals: 'vital',
}
const SHOWN: Partial<ModalOptions> = { size: 'SIZE_414', windowClass: 'animate-bottom', backdrop: 'static' }

/** Opens the form of each kind of record, and asks for its block anew once something was added. */
export function addRecords(
  { commonUtils, modalService }: Services, params: RouteParams, reload: (type?: string) => Promise<void>,
) {
  const record = commonUtils.decodeParams(params.params)
  const isAskedFor = String(commonUtils.findParam(params, 'isShowModal')) === 'true'
  /** What asked for a form, here or in the back record. It opens once. */
  const spent: RouteParams = {
    isShowModal: undefined, typeOfModal: undefined, defaultOption: undefined,
    ...record.isShowModal || record.params?.fromTo ? { params: undefined } : {},
  }
  let lastRequest: DialogRequest | undefined

  const leaveFor = (state: string, scrollTo: string) =>
    void commonUtils.goToState(state, {}, 'clinical_summary', { ...router.globals.params, ...spent, scrollTo })

  const values = (type: AddType | undefined, more: object = {}) => ({
    type, defaultOption: undefined, careNeedId: null, relationFamily: 'defaultValue', familyMember: null,
    modalData: lastRequest ?? null, fromValue: lastRequest?.from ?? null, memberHLDId: null, updateFamilyMember: false, ...more,
  })

  /** A reload must not open the dialog again, nor lead the way back to the provider who was added for it. */
  function forgetRequest() { if (isAskedFor || record.params?.fromTo) void noteInAddress(spent) }

  async function addData(type: string, defaultOption?: unknown) {
    if (type === TYPE_OF_MODAL.allergies) return leaveFor('add_allergy', CLINICAL_SUMMARY_SCROLL_ID.ALLERGIES)
    if (type === TYPE_OF_MODAL.medications) return leaveFor('add_medicine', CLINICAL_SUMMARY_SCROLL_ID.MEDICATIONS)
    const kind = type as AddType
    const modal = modalService.open({
      ...SHOWN, ...DIALOGS[kind] ?? ENTRY, triggerParams: ['isShowModal', 'typeOfModal', 'defaultOption'],
      resolve: values(kind, { defaultOption }),
    })
    let isSaved = true
    try {
      const result = await modal.result
      if (isRequest(result)) return void goOn(result)
      // The member is on the way to add a provider, and comes back to the form.
      if (result) return
    } catch (reason) {
      isSaved = !!(reason as { apiSuccess?: boolean } | undefined)?.apiSuccess
    }
    forgetRequest()
    if (isSaved) await reload(type)
  }

  /** Adding a medicine leads through the dialogs of its pharmacy and its prescription. */
  async function goOn(request: DialogRequest): Promise<void> {
    lastRequest = request
    const { controller, currentState, currentStateParams, templateUrl, toState, toStateExtraParams, toStateParams, type } = request
    if (toState) return void commonUtils.goToState(toState, toStateParams, currentState, currentStateParams, toStateExtraParams)
    const result = await modalService.open({ ...SHOWN, templateUrl, controller, resolve: values(type) }).result.catch(() => undefined)
    if (isRequest(result)) return goOn(result)
    // It has sent the member to another screen.
    if (result) return
    return templateUrl === templateUrls.pharmacy_add ? goOn(PHARMACY_SEARCH) : addData(TYPE_OF_MODAL.medications)
  }

  function editMemberHLD(memberHLDId: number) {
    modalService.open({ ...SHOWN, ...DIALOGS.diagnosis!, resolve: values('diagnosis', { memberHLDId }) }).result.then(
      () => reload(), (reason?: { apiSuccess?: boolean }) => reason?.apiSuccess ? reload() : undefined)
  }

  /** What the address asks for, or the form from which the member went to add a provider. Answers whether there is any. */
  function openAskedFor(): boolean {
    const { fromModal, fromTo } = record.params ?? {}
    const asked = fromTo ?? (isAskedFor ? commonUtils.findParam(params, 'typeOfModal') : undefined)
    const type = (asked === MEDICATION_STATE.ADD ? TYPE_OF_MODAL.medications : asked) as AddType
    const section = SECTIONS[type]
    if (!section || !mayChange(section)) return false
    if (section === 'procedure' && fromModal === MODAL_FROM.AddPrescription) void goOn({ ...ENTRY, type, from: fromModal })
    else void addData(type, params.defaultOption)
    return true
  }

  return { addData, editMemberHLD, openAskedFor }
}
