// General messages and explanations
export { alertModal } from './general/alertModal'
export { confirmationModal } from './general/confirmationModal'
export { genericInfoModal } from './general/genericInfoModal'
export { getDatePickerModal } from './general/getDatePickerModal'
export { goToDecisionMakingArticle } from './general/goToDecisionMakingArticle'
export { openNavigationModal } from './general/openNavigationModal'
export { openSimpleAnimateBottomTextModal } from './general/openSimpleAnimateBottomTextModal'
export { openSimpleTextModal } from './general/openSimpleTextModal'
export { openWhyPhoneNumberModal } from './general/openWhyPhoneNumberModal'
export { thumbsUpModal } from './general/thumbsUpModal'

// Something failed
export { openApiFailureModal } from './failures/openApiFailureModal'
export { openCaptchaModal } from './failures/openCaptchaModal'
export { openErrorModal } from './failures/openErrorModal'
export { openNoConnectionModal } from './failures/openNoConnectionModal'
export { openRetryModal } from './failures/openRetryModal'
export { throttleModal } from './failures/throttleModal'

// Legal documents and biometric sign-in
export { showTermsAndConditions } from './documents/showTermsAndConditions'
export { openNotificationTouchIDModal } from './biometrics/openNotificationTouchIDModal'
export { openToggleTouchIdModal } from './biometrics/openToggleTouchIdModal'
export { openTouchIdTermAndConditionModal } from './biometrics/openTouchIdTermAndConditionModal'

// Waiting for the screen to be free
export { asyncModal } from './queue/asyncModal'
export { showSuccessToast } from './queue/showSuccessToast'
export { addToasterEventToQueue, broadcastWaitingToasterEvents, handleToasterModals } from './queue/toasterQueue'

// Connections to medical records
export { isMedicalConnectionRefusalSurvey } from './connections/isMedicalConnectionRefusalSurvey'
export { medicalConnectionRefusalInfo } from './connections/medicalConnectionRefusalInfo'
export { medicalConnectionRefusalSurvey } from './connections/medicalConnectionRefusalSurvey'
export { openAuthorisationSuccessfulModal } from './connections/openAuthorisationSuccessfulModal'
export { openCredentialModal } from './connections/openCredentialModal'
export { openDashboardMRCModals } from './connections/openDashboardMRCModals'
export { openGetMedicalRecordAuthorization } from './connections/openGetMedicalRecordAuthorization'
export { openMedicalRecordModal } from './connections/openMedicalRecordModal'
export { openNeedAssistanceModal } from './connections/openNeedAssistanceModal'
export { openPortalListModal } from './connections/openPortalListModal'
export { openRemoveConnectionModal } from './connections/openRemoveConnectionModal'
export { openUnsupportedOrUnknownPortalModal } from './connections/openUnsupportedOrUnknownPortalModal'
export { openUnsupportedPortalModal } from './connections/openUnsupportedPortalModal'
export { openWaitingStateModal } from './connections/openWaitingStateModal'

// Searching for care
export { alternativeOptionsModal } from './care/alternativeOptionsModal'
export { checkBluetoothAndRaiseModal } from './care/checkBluetoothAndRaiseModal'
export { childCovidTestModal } from './care/childCovidTestModal'
export { openAvailabilityModal } from './care/openAvailabilityModal'
export { openEmergentConditionModal } from './care/openEmergentConditionModal'
export { openFacilityCreateSuccessModal } from './care/openFacilityCreateSuccessModal'
export { openInsuranceModal } from './care/openInsuranceModal'
export { openListFilterModal } from './care/openListFilterModal'
export { openLocationFilterModal } from './care/openLocationFilterModal'
export { openMapsModal } from './care/openMapsModal'
export { openVisitForModal } from './care/openVisitForModal'
export { redirectToSpecialCareModal } from './care/redirectToSpecialCareModal'

// Appointments and insurers
export { openAppointmentNoLongerAvailableModal } from './appointments/openAppointmentNoLongerAvailableModal'
export { openCallToScheduleModal } from './appointments/openCallToScheduleModal'
export { openEditAppointmentConfirmationModal } from './appointments/openEditAppointmentConfirmationModal'
export { openGiveUsACallModal } from './appointments/openGiveUsACallModal'
export { openIDXoverCapacityModal } from './appointments/openIDXoverCapacityModal'
export { openInsurance2FAModal } from './appointments/openInsurance2FAModal'
export { openRescheduleModal } from './appointments/openRescheduleModal'

// Journeys and surveys
export { getEligibleEventAndTriggerNpsModal } from './journeys/getEligibleEventAndTriggerNpsModal'
export { handleChallengeCompleteModalRedirection } from './journeys/handleChallengeCompleteModalRedirection'
export { openChallengeCompleteModal } from './journeys/openChallengeCompleteModal'
export { openFeedbackModal } from './journeys/openFeedbackModal'
export { openLevelUpModal } from './journeys/openLevelUpModal'
export { videoErrorModal } from './journeys/videoErrorModal'
