import { Orvia } from '@/core/orvia'

export class MyChartUtils {
  /** Acts on an error that the patient portal left in the address. */
  handleMyChartErrorRedirection() {}
}

declare module '@/core/orvia' {
  interface Services { myChartUtils: MyChartUtils }
}
Orvia.service('myChartUtils', () => new MyChartUtils())
