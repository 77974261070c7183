import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { ExplainerContent, ExplainerPoint } from '@/shared/user_interaction/explainerContent'

interface Inputs {
  telemedecineDetails: { enabled?: boolean, telemedicinePartners?: { display_name?: string }[] }
  hasDoctors: boolean
  heading?: string
  modalInstance: ModalInstance
}

export function DoctorsSectionExplainerModalCtrl(
  _services: Services, { telemedecineDetails, hasDoctors, heading, modalInstance }: Inputs,
) {
  const { images } = OV_CONSTANTS
  const { enabled, telemedicinePartners } = telemedecineDetails
  const [partner, ...others] = telemedicinePartners ?? []
  const virtualVisits = {
    image: images.careTelemedicine,
    title: translate('Access telemedicine'),
    text: partner?.display_name && !others.length
      ? translate('Get care 24/7 with a virtual visit from [[telemedicinePartnerName]]. It can be a low-cost option for non-emergency care, without the wait or hassle of traveling to a provider.', { telemedicinePartnerName: partner.display_name })
      : translate('Get care 24/7 with a virtual visit. It can be a low-cost option for non-emergency care, without the wait or hassle of traveling to a provider.'),
  }
  const content: ExplainerContent<{ text: string, sectionsList: ExplainerPoint[] }> = {
    heading: {
      text: heading ?? translate('Need a Provider?'), mixpanelText: 'Need a Provider?', image: images.careTeam,
    },
    body: {
      text: translate("You're in the right place."),
      sectionsList: [
        {
          image: images.doctorAlpha,
          title: translate(!hasDoctors && mayChange('doctors') ? 'Add your providers' : 'View your providers'),
          text: translate('It\'s the essential first step of the medical records connection process. It also allows you to see your entire team in one place.'),
        },
        ...enabled ? [virtualVisits] : [],
        {
          image: images.bannerImageMedications,
          title: translate('View your pharmacies'),
          text: translate('Add your pharmacies so you always have their contact info at your fingertips.'),
        },
      ],
    },
    closeButton: { text: translate('Let’s Go'), mixpanelText: 'Let’s Go', onClick: () => modalInstance.close() },
  }
  return { content }
}
