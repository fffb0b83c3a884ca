import { record } from './journal';

interface SupportDesk {
  configure_sdk(options: { helpShiftApiKey: string; helpShiftAppId: string; helpShiftDomain: string }): Promise<void>;
  logout(): Promise<void>;
  login(user: { userId: string; userName: string; userEmail: string }): Promise<void>;
}

export const supportDesk: SupportDesk = {
  configure_sdk: async (options) => record('supportDesk', 'configure_sdk', options),
  logout: async () => record('supportDesk', 'logout'),
  login: async (user) => record('supportDesk', 'login', user),
};
