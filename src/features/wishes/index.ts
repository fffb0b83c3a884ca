import { dayText } from '../../common/days';
import { TemplateId } from '../../data/codes';
import { appPrefs } from '../../data/settings';
import { PageArgs, promptArg } from '../../navigation/page-args';
import { appRouter } from '../../navigation/routes';
import { track } from '../../tracking/events';
import { homeCatalog } from '../catalog';
import { takeTurn } from '../notices';
import { openTemplate } from '../open';
import { sendWish, unsentWish } from './send-wish';
import { showChatEditIntro, showWishInvitation } from './sheets';
import { askForWish } from './WishPage';

/** Where a wish is made, with what events call it. */
const places = {
  homeFooter: { name: 'A', event: 'Homepage_uploadwish' },
  search: { name: 'B', event: 'search_uploadwish' },
  sidePanel: { name: 'C' },
  tip: { name: 'D' },
} as const;

/** Takes down a wish and sends it; then the user may try at once what comes close to it. */
export async function makeWish(place: keyof typeof places): Promise<void> {
  const { name, ...rest } = places[place];
  const page = appRouter.currentRouteName;
  track('wishpopup_show', { wish_from: name });
  const wish = await askForWish(unsentWish());
  if (!wish) return;
  track('wishpopup_clickupload', { wish_from: name });
  if ('event' in rest) track(rest.event);
  if (!(await sendWish(wish)) || place === 'tip') return;
  takeTurn(async () => {
    if (appRouter.currentRouteName === page && (await showRealizeWishPopup())) realize(wish);
  });
}

/** Offers once a day to make a wish come true. */
async function showRealizeWishPopup(): Promise<boolean> {
  const today = dayText(new Date());
  if (appPrefs.wishesNoticeDay.get() === today) return false;
  void appPrefs.wishesNoticeDay.set(today);
  track('WishtoChatEdit_show');
  if (!(await showChatEditIntro())) return false;
  track('WishtoChatEdit_click');
  return true;
}

function realize(wish: string): void {
  const template = homeCatalog.templateById(TemplateId.chatEdit);
  if (template) openTemplate(template, new PageArgs().set(promptArg, wish));
}

/** For whom no template seems right. */
export async function showFeedbackFlow(): Promise<void> {
  track('Recommendwishpopup_show');
  if (!(await showWishInvitation())) return;
  track('Recommendwishpopup_click');
  await makeWish('tip');
}
