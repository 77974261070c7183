import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

const { APP_ENV, APP_THEME, QUENBY_DEMO_EMAIL, QUENBY_MAIL_DOMAIN } = configConstant

/** Features that only some clients have. */
export class ClientConfigService {
  constructor(private services: Services) {}

  readonly #features: Partial<Record<string, () => boolean>> = {
    formulary: () => APP_ENV.includes('demo') && APP_THEME === 'default' && this.#isOfQuenby(),
  }
  #isOfQuenby() {
    const { email } = this.services.appStorage.get<UserInfo>('user_info') ?? {}
    return !!email && (email === QUENBY_DEMO_EMAIL || email.includes('quenbydemo')
      || (!!QUENBY_MAIL_DOMAIN && email.includes(`@${QUENBY_MAIL_DOMAIN}`)))
  }
  /** Unknown features are off. */
  isEnabled(name: string) { return this.#features[name]?.() ?? false }
}

declare module '@/core/orvia' {
  interface Services { clientConfigService: ClientConfigService }
}
Orvia.service('clientConfigService', (services) => new ClientConfigService(services))
