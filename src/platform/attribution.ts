import type { Params } from './analytics';
import { record } from './journal';
import { keptId } from './kept-id';

/** The advertisement that led to the installation, as far as it is known. */
export interface AttributionData {
  trackerToken?: string;
  trackerName?: string;
  network?: string;
  campaign?: string;
  adgroup?: string;
  creative?: string;
  clickLabel?: string;
  costType?: string;
  costAmount?: number;
  costCurrency?: string;
  jsonResponse?: string;
  /** JSON. */
  fbInstallReferrer?: string;
}

interface Attribution {
  addGlobalCallbackParameter(key: 'ta_distinct_id' | 'ta_account_id' | 'sa_distinct_id', value: string): void;
  initSdk(options: {
    settings: Params;
    /** The service has found out, or changed its mind. */
    onAttribution(data: AttributionData): void;
    onSession(session: { adid?: string }): void;
  }): void;
  /** Null when no advertisement led to the installation. */
  getAttribution(): Promise<AttributionData | null>;
  /** The installation, as this service knows it; answers once the service has started. */
  getAdid(): Promise<string | null>;
  /** The token has six characters. */
  trackEvent(token: string, callback: Params, partner: Params): void;
  trackAdRevenue(revenue: {
    source: 'applovin_max_sdk';
    revenue: number;
    currency: 'USD';
    network: string;
    unit: string;
    placement: string;
  }): void;
  /** What partners may do with what they learn of the user. */
  trackPartnerSharing(sharing: { granular: [partner: string, key: string, value: string][] }): void;
}

let start = (): void => undefined;
const started = new Promise<void>((resolve) => {
  start = resolve;
});

export const attribution: Attribution = {
  addGlobalCallbackParameter: (key, value) => record('attribution', 'addGlobalCallbackParameter', key, value),
  initSdk(options) {
    record('attribution', 'initSdk', options);
    start();
    void keptId('attribution_id').then((adid) => options.onSession({ adid }));
  },
  async getAttribution() {
    record('attribution', 'getAttribution');
    return null;
  },
  async getAdid() {
    record('attribution', 'getAdid');
    await started;
    return keptId('attribution_id');
  },
  trackEvent: (token, callback, partner) => record('attribution', 'trackEvent', token, callback, partner),
  trackAdRevenue: (revenue) => record('attribution', 'trackAdRevenue', revenue),
  trackPartnerSharing: (sharing) => record('attribution', 'trackPartnerSharing', sharing),
};
