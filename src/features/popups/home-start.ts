import { systemClock } from '../../common/clock';
import { dayText } from '../../common/days';
import { onAppEvent } from '../../common/event-bus';
import { loadedValue } from '../../common/load-state';
import { until } from '../../common/signals';
import { EntrySource, photoContentType } from '../../data/codes';
import { featureAreaOf } from '../../data/feature-area';
import { appPrefs } from '../../data/settings';
import { requestPhotoAccess } from '../../media/picker/photo-picker';
import { entrySourceArg, PageArgs } from '../../navigation/page-args';
import { appRouter, homeRoute } from '../../navigation/routes';
import { appState } from '../../net/app-state';
import { packageInfo } from '../../platform/package-info';
import { offerNotifications, wereNotificationsOffered } from '../../services/notifications';
import { track } from '../../tracking/events';
import { homeCatalog } from '../catalog';
import { homeTabs, ReturnedHomeEvent } from '../home-tabs';
import { takeTurn } from '../notices';
import { openModelItem } from '../open';
import { showFeedbackFlow } from '../wishes';
import { keepCardPictures } from './card-pictures';
import { dueAtStart, dueOnReturn, type Marks, updateMode } from './due';
import { offerCards } from './open-values';

const isHomeOnTop = (): boolean => appRouter.currentRouteName === homeRoute.path;

const homeContent = () => loadedValue(homeCatalog.content.peek());

const readMarks = (): Marks => ({
  launches: appPrefs.appLaunchCount.get(),
  knowsHome: appPrefs.homeKnown.get(),
  wereNotificationsOffered: wereNotificationsOffered(),
  cardsShownAt: appPrefs.openScreenTime.get(),
  suggestionsDay: appPrefs.suggestionsNoticeDay.get(),
  wishTipShownAt: appPrefs.wishTipTime.get(),
});

/** The template that a new user came for has one chance. */
async function offerChosenTemplate(): Promise<void> {
  if (appPrefs.typeChoiceGuideShown.get()) return;
  const template = homeCatalog.templateById(appState.chosenModelId.peek() ?? appState.initialModelId.peek());
  if (!template) return;
  const params = { model_id: template.id };
  await systemClock.sleep(1000);
  void appPrefs.typeChoiceGuideShown.set(true);
  if (!isHomeOnTop() || homeTabs.selected.peek() !== 0) return;
  const { showChosenTemplate } = await import('./ChosenTemplateSheet');
  track('AInewuser_bottompopup_show', params);
  if (!(await showChosenTemplate(template))) return track('AInewuser_bottompopup_leave', params);
  track('AInewuser_bottompopup_try', params);
  track('NU_bottompopup_usepreset', { position: featureAreaOf(template) });
  openModelItem(template, { args: new PageArgs().set(entrySourceArg, EntrySource.newUserSheet) });
}

function tellOfUpdate(): void {
  const notice = homeContent()?.appVersionInfo;
  const now = new Date();
  const mode = notice && updateMode(packageInfo.version, notice, appPrefs.updateDialogTime.get(), now);
  if (!mode) return;
  track('version_update_show', { mode });
  void appPrefs.updateDialogTime.set(now.getTime());
}

/** Offers what is due when the user has opened the app without a certain wish. */
async function offerAtStart(): Promise<void> {
  const due = dueAtStart(readMarks(), new Date());
  void appPrefs.homeKnown.set(true);
  if (!isHomeOnTop()) return;
  if (due === 'notifications') {
    await offerNotifications('fourthStart');
    // What else is due has a turn of its own.
    return takeTurn(offerAtStart);
  }
  const cards = homeContent()?.openScreenList;
  if (due === 'cards' && cards?.length) {
    await systemClock.sleep(500);
    if (isHomeOnTop()) await offerCards(cards);
  } else if (due) tellOfUpdate();
}

/** Offers something to a user who comes back from a result. */
async function offerOnReturn({ repeatedTemplate }: ReturnedHomeEvent): Promise<void> {
  if (!isHomeOnTop()) return;
  const cards = homeTabs.selected.peek() === 1 ? homeContent()?.openScreenList : undefined;
  const now = new Date();
  const due = dueOnReturn(readMarks(), now, { repeats: repeatedTemplate, hasCards: !!cards?.length });
  if (due === 'suggestions') await offerSuggestions(now);
  else if (due === 'cards' && cards) await offerCards(cards);
  else if (due === 'wish') {
    void appPrefs.wishTipTime.set(now.getTime());
    await showFeedbackFlow();
  }
}

async function offerSuggestions(now: Date): Promise<void> {
  const pool = loadedValue(homeCatalog.recommended.peek()) ?? [];
  const fitting = pool.filter(({ type }) => type === photoContentType);
  const order = new Map(fitting.map((template) => [template, Math.random()]));
  const templates = fitting.toSorted((a, b) => (order.get(a) ?? 0) - (order.get(b) ?? 0)).slice(0, 3);
  if (!templates.length) return;
  void appPrefs.suggestionsNoticeDay.set(dayText(now));
  const { showSuggestions } = await import('./SuggestionsPopup');
  track('personalizedpopup_show');
  const chosen = await showSuggestions(templates);
  if (chosen) openModelItem(chosen, { args: new PageArgs().set(entrySourceArg, EntrySource.guessYouLike) });
}

/**
 * Begins with the first home page of a run: counts the start, then offers one thing after the other. `openLaunch` opens
 * what the user has come for; they are offered nothing more then.
 */
export async function startPopups(openLaunch: () => Promise<boolean>): Promise<void> {
  homeCatalog.content.subscribe((content) => {
    if (content.kind === 'loaded') void keepCardPictures(content.value.openScreenList ?? []);
  });
  onAppEvent(ReturnedHomeEvent, (event) => takeTurn(() => offerOnReturn(event)));
  await until(appRouter.layers, (layers) => layers.some(({ name }) => name === homeRoute.path));
  void appPrefs.appLaunchCount.set(appPrefs.appLaunchCount.get() + 1);
  track('AInewuser_firstopen');
  track('NU_homepage');
  track('AIDAUuser_firstopen');
  void requestPhotoAccess();
  // What comes with the app knows neither the user's template nor the cards.
  await homeCatalog.settled();
  takeTurn(offerChosenTemplate);
  takeTurn(async () => (await openLaunch()) || offerAtStart());
}
