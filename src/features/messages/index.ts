import { appLogError } from '../../common/logger';
import { jsonText, optional, record, textMap } from '../../common/record';
import { until } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { appRouter, homeRoute } from '../../navigation/routes';
import { takeInitialLink } from '../../platform/links';
import { messaging } from '../../platform/messaging';
import { isOnWeb } from '../../platform/sources';
import { track } from '../../tracking/events';
import { homeCatalog } from '../catalog';
import { handlePhotoLabLink } from '../open';
import { openByValues } from '../popups';
import { hearOfClip } from '../works';

type Values = Readonly<Record<string, string>>;

const extras = jsonText(record({ wanted: optional('passthrough_params', textMap, {}) }));

/** What a message names to be opened: in extras of its own, else in plain values. */
function wantedBy(data: Values): Values {
  if (data.te_extras === undefined) return data;
  const { tab_name = '', model_id = '' } = extras.read(data.te_extras).wanted;
  return tab_name || model_id ? { tab_name, model_id } : data;
}

/** Anybody can write an address that starts the app. The app's own pages aren't theirs to open. */
const fromOutside = ({ url, ...values }: Values): Values =>
  url !== undefined && isOnWeb(url) ? { ...values, url } : values;

/** Opens what the app was started for. Gives false when neither a link nor a message has led into it. */
export async function openLaunch(): Promise<boolean> {
  const link = takeInitialLink();
  if (link) {
    if (!handlePhotoLabLink(link)) openByValues(fromOutside(Object.fromEntries(link.searchParams)));
    return true;
  }
  const message = await messaging.initialMessage();
  if (!message) return false;
  const { data } = message;
  track('click_notification', { notification_type: 'launch', data });
  openByValues(fromOutside(wantedBy(data)));
  return true;
}

/** Closes what lies on the home page. Gives false when another page is open: nobody is taken away from that. */
async function uncoverHome(): Promise<boolean> {
  const { top } = appRouter;
  const page = appRouter.layers.peek().findLast(({ content }) => content.kind === 'page');
  if (!top || page?.name !== homeRoute.path) return false;
  if (top === page) return true;
  await appRouter.back();
  // An overlay or an ad that can't be closed yet goes by itself.
  await until(appRouter.layers, (layers) => !layers.includes(top));
  return uncoverHome();
}

let lastTapped: Values | undefined;

async function openTapped(data: Values): Promise<void> {
  const values = wantedBy(data);
  lastTapped = data;
  await until(appRouter.layers, (layers) => layers.some(({ name }) => name === homeRoute.path));
  await homeCatalog.settled();
  const isFree = await uncoverHome();
  // While that took its time, the user may have chosen another one.
  if (data !== lastTapped) return;
  if (isFree || !(values.tab_name || values.model_id)) openByValues(values);
}

/** Hears all messages from now on. */
export function followMessages(): void {
  messaging.onForeground(({ data }) => hearOfClip(data));
  messaging.onOpened(({ data }) => {
    track('click_notification', { notification_type: 'background', data });
    if (acceptTap()) openTapped(data).catch((error) => appLogError('The message leads nowhere', error));
  });
}
