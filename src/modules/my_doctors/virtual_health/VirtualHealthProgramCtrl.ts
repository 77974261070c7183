import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { openAddressOnceKnown } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { VirtualHealthProgram } from '@/core/settings/records'
import { clock } from '@/core/timers'
import { whileHere } from '@/core/whileHere'
import { followAction } from '@/shared/commonUtils/navigation/followAction'
import { openPartnerApp } from './openPartnerApp'

const { WEB_APP } = OV_CONSTANTS.TELADOC_REDIRECTION_CHOICE_MAP

export function VirtualHealthProgramCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, doctorsService, mixPanelService, virtualHealthService } = services
  const here = whileHere()
  const vm = reactive({
    opening: loading(load),
    program: undefined as VirtualHealthProgram | undefined,
    title: computed((): string => vm.program?.display_name ?? vm.program?.name ?? ''),
    now: clock(),
    isAvailableNow: computed((): boolean => !!vm.program && virtualHealthService.isProgramAvailableNow(vm.program, vm.now)),
    isBusy: false,
    event: computed((): string => vm.program ? `Providers - ${vm.program.raw_name} - ` : ''),
    /** "Back" leads here if the member came from no other page. */
    home: 'doctors_list',
    openAccount, openConsultation,
  })

  async function load(): Promise<void> {
    if (isVelmont()) commonUtils.checkShowEmergencyBanner()
    const program = await here(virtualHealthService.getVirtualHealthProgramDetail(params.id as number))
    if (!program) return leadOn('doctors_list')
    vm.program = program
    Orvia.rootScope.pageTitle = vm.title
    if (isVelmont()) commonUtils.updateMixpanelText('Find Care', vm.title)
    if ((await virtualHealthService.getVirtualHealthPrograms()).length > 1) vm.home = 'virtual_health'
  }

  const track = (label?: string) => { if (!isVelmont()) mixPanelService.trackEvent(`${vm.event}Clicked ${label}`) }

  async function open(address?: string) {
    if (vm.isBusy) return
    vm.isBusy = true
    if (vm.program!.is_sso_enabled) await signOn()
    else if (address) await followAction(address, address.startsWith('/'))
    vm.isBusy = false
  }

  const signOn = () => here(openAddressOnceKnown(doctorsService.clientSSOLogin().then(({ redirection_url }) => redirection_url)))
    .catch(() => openPage('telemedicine_partner_error', { previousStateName: vm.title }))

  function openAccount() {
    const { account_button_text_raw, account_url, redirection_method } = vm.program!
    track(account_button_text_raw)
    if (String(redirection_method) === String(WEB_APP)) void openPartnerApp(services, vm.program!)
    else void open(account_url)
  }
  function openConsultation() {
    track(vm.program!.consultation_button_text_raw)
    void open(vm.program!.consultation_url)
  }

  return vm
}
export type VirtualHealthProgramCtrl = ReturnType<typeof VirtualHealthProgramCtrl>
