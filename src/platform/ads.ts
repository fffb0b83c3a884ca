import { record } from './journal';

interface Ads {
  initialize(options: { plugin_version: string; sdk_key: string }): Promise<unknown>;
  setVerboseLogging(options: { value: false }): void;
  setCreativeDebuggerEnabled(options: { value: false }): void;
  setUserId(options: { value: string }): void;
}

export const ads: Ads = {
  initialize: async (options) => record('ads', 'initialize', options),
  setVerboseLogging: (options) => record('ads', 'setVerboseLogging', options),
  setCreativeDebuggerEnabled: (options) => record('ads', 'setCreativeDebuggerEnabled', options),
  setUserId: (options) => record('ads', 'setUserId', options),
};
