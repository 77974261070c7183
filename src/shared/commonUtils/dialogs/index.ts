// With the caller's own texts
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
