import { loadedValue } from '../../common/load-state';
import { wholeNumber } from '../../common/numbers';
import { EntrySource } from '../../data/codes';
import type { OpenScreenCard } from '../../data/home-config';
import { appPrefs } from '../../data/settings';
import { homeCatalog } from '../catalog';
import { selectHomeTabByNumber } from '../home-tabs';
import { takeTurn } from '../notices';
import { openHomeTab, openLink, openTemplateById } from '../open';
import { openClips } from '../works';

/** Shows the cards of the week, and opens what the user chooses. */
export async function offerCards(cards: readonly OpenScreenCard[]): Promise<void> {
  void appPrefs.openScreenTime.set(Date.now());
  if (!cards.length) return;
  const { showCards } = await import('./CardsPopup');
  const chosen = await showCards(cards);
  if (chosen) openByValues(chosen, EntrySource.openScreen);
}

/** Opens the first thing that a card, a message or a link names. Values that name nothing known change nothing. */
export function openByValues(values: Readonly<Record<string, string>>, source?: number): void {
  const { tab_name: tab, model_id: id, url, nav_id: number, screen_index: index } = values;
  if (tab) openHomeTab({ name: tab });
  else if (id) openTemplateById(id, { source, listIndex: wholeNumber(index) });
  else if (values.render_request_id) void openClips(values);
  else if (url !== undefined) openLink(url);
  else if (values.open_screen !== undefined) {
    const cards = loadedValue(homeCatalog.content.peek())?.openScreenList ?? [];
    takeTurn(() => offerCards(cards));
  } else selectHomeTabByNumber(wholeNumber(number));
}
