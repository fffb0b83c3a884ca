import { record } from './journal';
import { phoneWindows } from './phone-windows';

interface SupportDesk {
  configure_sdk(options: { helpShiftApiKey: string; helpShiftAppId: string; helpShiftDomain: string }): Promise<void>;
  logout(): Promise<void>;
  login(user: { userId: string; userName: string; userEmail: string }): Promise<void>;
  /** Opens answers to common questions, and a way to ask; tells the desk about the user. */
  all_faq(options: { configMap: unknown }): Promise<void>;
}

export const supportDesk: SupportDesk = {
  configure_sdk: async (options) => record('supportDesk', 'configure_sdk', options),
  logout: async () => record('supportDesk', 'logout'),
  login: async (user) => record('supportDesk', 'login', user),
  async all_faq(options) {
    record('supportDesk', 'all_faq', options);
    const message = await phoneWindows.supportDesk?.();
    if (message) record('supportDesk', 'message', message);
  },
};
