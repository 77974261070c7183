import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/** Switches of single clients. */
export class ClientConfigService {
  constructor(private services: Services) {}

  readonly #features = {
    formulary: () => configConstant.APP_ENV.includes('demo') && configConstant.APP_THEME === 'default'
      && /quenbydemo|@quenby\./.test(this.services.appStorage.get<UserInfo>('user_info')?.email ?? ''),
  }
  isEnabled(name: 'formulary') { return this.#features[name]() }
}

declare module '@/core/orvia' {
  interface Services { clientConfigService: ClientConfigService }
}
Orvia.service('clientConfigService', (services) => new ClientConfigService(services))
