import { record } from './journal';

interface Permissions {
  /** The phone's page of this app's settings. */
  openAppSettings(): Promise<void>;
}

export const permissions: Permissions = {
  async openAppSettings() {
    record('permissions', 'openAppSettings');
  },
};
