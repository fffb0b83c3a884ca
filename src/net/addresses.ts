import { buildSetting } from '../platform/build-settings';

/** Paths begin with a slash of their own. */
const settingOf = (name: string) => buildSetting(name).replace(/\/+$/, '');

/** Where the backend is. Without these settings it answers on the app's own address. */
export const apiUrl = settingOf('API_URL');
export const eventsUrl = settingOf('EVENTS_URL') || apiUrl;
