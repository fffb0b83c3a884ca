import { computed, signal } from '../common/signals';
import type { RemoteConfigEnvelope } from './remote-config-record';

const remoteConfig = signal<RemoteConfigEnvelope | undefined>(undefined);

/** What the backend has set for this user. Without its word the values are those of a plain installation. */
export const appState = {
  remoteConfig,
  configCode: computed(() => remoteConfig.value?.configCode),
  adSwitch: computed(() => remoteConfig.value?.config.adSwitch ?? true),
  isPushTest: computed(() => remoteConfig.value?.config.isPushTest ?? false),
  /** The backend has sent a newer configuration since the app started. */
  configUpdatedFromServer: signal(false),
  /** The template to open after the introduction; 0 is none. */
  initialModelId: signal<number | undefined>(undefined),
  /** The template that a new user has chosen in the introduction. */
  chosenModelId: signal<number | undefined>(undefined),
  /** Unset until the backend's list has come. */
  blockedWords: signal<ReadonlySet<string> | undefined>(undefined),
};
