import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { Section } from '@/core/guard/sectionPermissions'
import { noteInAddress } from '@/core/noteInAddress'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { encodeWayBack, readWayBack } from '@/core/wayBack'
import type { AddType } from './summaryBlocks'

const { CLINICAL_SUMMARY_SCROLL_ID, MODAL_FROM, templateUrls, TYPE_OF_MODAL } = OV_CONSTANTS

const SHOWN = { backdrop: 'static' } as const
/** The right that adding each kind needs. */
const SECTIONS: Partial<Record<AddType, Section>> = {
  allergies: 'allergy', carePlans: 'carePlans', combinedSurgeryAndProcedures: 'procedure', diagnosis: 'diagnose', encounters: 'encounter',
  familyHealthHistory: 'familyHistory', historicalProcedure: 'procedure', immunization: 'immunization', medications: 'medication',
  surgeries: 'surgery', upcomingProcedure: 'procedure', vitals: 'vital',
}

/** Whether a closed form may have saved something. Only its close button can rule that out. */
const maySave = (reason: unknown) => (reason as { apiSuccess?: boolean } | undefined)?.apiSuccess !== false

/** Opens the form of each kind of record, and reloads its block after an addition. */
export function addRecords(
  { modalService }: Services, params: RouteParams, reload: (type?: string) => Promise<void>,
) {
  const { doctorData: _, fromModal, fromTo, ...wayBack } = readWayBack()
  const isAskedFor = String(params.isShowModal) === 'true'
  /** Clears `fromTo`, so that nothing reopens the form that waited for a provider. */
  const spent: RouteParams = fromTo ? { params: wayBack.back && encodeWayBack(wayBack) } : {}

  const openForm = (page: 'add_allergy' | 'add_medicine', scrollTo: string) =>
    void openPage(page, {}, { wayBack: { params: { ...spent, scrollTo } } })

  const openDiagnosis = (memberHLDId?: number) => modalService.open({
    ...SHOWN, templateUrl: templateUrls.addEditDiagnosis, controller: 'addEditDiagnosisCtrl', resolve: { memberHLDId },
  })
  function open(type: string, defaultOption?: string, fromValue?: string) {
    switch (type) {
      case TYPE_OF_MODAL.diagnosis: return openDiagnosis()
      case TYPE_OF_MODAL.surgeries:
        return modalService.open({ ...SHOWN, templateUrl: templateUrls.medicalHistoryQuiz, controller: 'MedicalHistoryQuizCtrl' })
      case TYPE_OF_MODAL.familyHealthHistory:
        return modalService.open({ ...SHOWN, templateUrl: templateUrls.familyHealthHistory, controller: 'InviteFamilyMemberCtrl' })
      default: return modalService.open({
        ...SHOWN, templateUrl: templateUrls.addClinicalDataModal, controller: 'AddClinicalDataModalCtrl',
        resolve: { type, defaultOption, fromValue },
      })
    }
  }

  async function addData(type: string, defaultOption?: string) {
    if (type === TYPE_OF_MODAL.allergies) return openForm('add_allergy', CLINICAL_SUMMARY_SCROLL_ID.ALLERGIES)
    if (type === TYPE_OF_MODAL.medications) return openForm('add_medicine', CLINICAL_SUMMARY_SCROLL_ID.MEDICATIONS)
    let isSaved = true
    try {
      // A result means that the form has led to another page, such as that for a new provider.
      if (await open(type, defaultOption).result) return
    } catch (reason) {
      isSaved = maySave(reason)
    }
    if (fromTo) void noteInAddress(spent)
    if (isSaved) await reload(type)
  }

  /** For links from a prescription: opens the procedure form, then the medicine form. */
  async function addProcedure(type: string) {
    const isAway = await open(type, undefined, MODAL_FROM.AddPrescription).result.catch(() => undefined)
    if (!isAway) await addData(TYPE_OF_MODAL.medications)
  }

  function editMemberHLD(memberHLDId: number) {
    const again = () => reload(TYPE_OF_MODAL.diagnosis)
    openDiagnosis(memberHLDId).result.then(again, (reason) => { if (maySave(reason)) void again() })
  }

  /** Opens the form that the address asks for, or that the member left to add a provider. False if there is none. */
  function openAskedFor(): boolean {
    const type = (fromTo ?? (isAskedFor ? params.typeOfModal : undefined)) as AddType
    const section = SECTIONS[type]
    if (!section || !mayChange(section)) return false
    const defaultOption = params.defaultOption as string | undefined
    const open = () => section === 'procedure' && fromModal === MODAL_FROM.AddPrescription ? addProcedure(type) : addData(type, defaultOption)
    // Clear the address first, so that neither a reload nor "Back" reopens the form.
    if (isAskedFor) void noteInAddress({ isShowModal: undefined, typeOfModal: undefined, defaultOption: undefined })?.then(open, () => {})
    else void open()
    return true
  }

  return { addData, editMemberHLD, openAskedFor }
}
