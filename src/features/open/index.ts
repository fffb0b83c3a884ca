import { systemClock } from '../../common/clock';
import { appLog, appLogFatal } from '../../common/logger';
import { wholeNumber } from '../../common/numbers';
import {
  CardAction,
  EntrySource,
  linkContentType,
  photoContentType,
  spotlightLayout,
  TemplateId,
  videoContentType,
} from '../../data/codes';
import { type DrawModel, describeDrawModel } from '../../data/draw-model';
import { featureAreaOf, featureAreaOfTab } from '../../data/feature-area';
import type { HomeTabModel, TabBannerModel } from '../../data/home-config';
import { texts } from '../../l10n/texts';
import {
  entrySourceArg,
  groupIdArg,
  listIndexArg,
  modelIdArg,
  PageArgs,
  resultSourceArg,
} from '../../navigation/page-args';
import { appRouter, groupRoute, webActivityRoute } from '../../navigation/routes';
import { haptics } from '../../platform/haptics';
import { launchLink } from '../../platform/links';
import { addressOf } from '../../platform/sources';
import { track } from '../../tracking/events';
import { showToast } from '../../ui/toasts';
import { homeCatalog } from '../catalog';
import { selectHomeTabByNumber } from '../home-tabs';
import { openPresetPreview } from '../preview';
import { clip } from './clip';
import { facePhoto, lab, magicBrush, photoStyle } from './photo';
import { portrait } from './portraits';
import type { Target } from './target';
import { photoTool } from './tools';

/** The first that fits opens a template. */
const targets: readonly Target[] = [lab, clip, photoTool, magicBrush, facePhoto, photoStyle, portrait];

/** Whether the template makes something else of a photo, or of a face. */
export const isPhotoStyle = (template: DrawModel): boolean => photoStyle.isFor(template) || facePhoto.isFor(template);

const tellNotFound = (id: number | string) => showToast(`${texts.value.modelNotFound} ${id}`);

/** Leads to the page that makes something with the template. */
export function openCreation(template: DrawModel, args: PageArgs): void {
  const target = targets.find(({ isFor }) => isFor(template));
  if (target) void target.open(template, args);
  else tellNotFound(template.id);
}

/** The same for a template that was chosen among others of all kinds. */
export function openTemplate(template: DrawModel, args = new PageArgs()): void {
  args.setIfAbsent(modelIdArg, template.id);
  track('r_filter_click', { model_id: template.id, group_index: 0 });
  openCreation(template, args);
}

interface TabTemplateOptions {
  args?: PageArgs;
  /** It was tapped among the tab's other templates; otherwise it is the one that the preview shows. */
  isFromGroup?: boolean;
  /** Called when the one shown is started. */
  onUse?: () => void;
}

/** Starts a template from the preview of its tab. */
export function openTabTemplate(
  template: DrawModel,
  tab: HomeTabModel,
  { args = new PageArgs(), isFromGroup = false, onUse }: TabTemplateOptions = {},
): void {
  if (isFromGroup) track('r_filter_click', { model_id: template.id, group_index: -1 });
  else {
    track('NU_filter_start', { model_id: template.id });
    onUse?.();
  }
  const position = featureAreaOfTab(tab);
  track('NU_preset_Preview_use', { position });
  track('AInewuser_previewpage_usepreset', { position });
  haptics.light();
  // The user may have leafed on from the tab in which the preview began.
  openTemplate(template, args.set(resultSourceArg, 'home').set(groupIdArg, tab.tabId));
}

interface ItemOptions {
  args?: PageArgs;
  /** The tab in which it was tapped. */
  group?: HomeTabModel;
  /** All tabs of the page, through which the user can leaf before using one. */
  sections?: readonly HomeTabModel[];
}

/** Opens what stands in a list of templates, which may also be a link. */
export function openModelItem(item: DrawModel, { args = new PageArgs(), group, sections }: ItemOptions = {}): void {
  const params = { model_id: item.id };
  haptics.light();
  if (item.type !== videoContentType) track('draw_choosetype', params);
  args.setIfAbsent(modelIdArg, item.id).setIfAbsent(groupIdArg, group?.tabId);
  if (item.type === linkContentType) openLink(item.url, item.id);
  else if (item.type === photoContentType || item.type === videoContentType) {
    track('NU_homepage_preset', { position: group ? featureAreaOfTab(group) : featureAreaOf(item) });
    track('AInewuser_choosetype', params);
    track('AIDAUuser_choosetype', params);
    if (portrait.isFor(item)) void portrait.open(item, args);
    else if (group && sections && hasPreview(item, group)) openPreview(item, { args, group, sections });
    else openTemplate(item, args);
  } else appLogFatal(`Nothing opens ${describeDrawModel(item)}`);
}

/** Tools and what has pages of its own open at once. */
const hasPreview = (template: DrawModel, tab: HomeTabModel): boolean =>
  featureAreaOfTab(tab) !== 'AI EDITOR' &&
  tab.layout !== spotlightLayout &&
  template.id !== TemplateId.livePhoto &&
  !lab.isFor(template);

function openPreview(template: DrawModel, { args, group, sections }: Required<ItemOptions>): void {
  const index = group.models.indexOf(template);
  track('r_filter_click', { model_id: template.id, group_id: group.tabId, group_index: index });
  track('NU_preset_Preview_show', { position: featureAreaOfTab(group) });
  track('AInewuser_previewpage_show');
  track('previewpage_show');
  const place = args.get(listIndexArg);
  if (place !== undefined) {
    track('AInewuser_previewpage_path', { position: String(place) });
    track('previewpage_usepreset_path', { position: String(place) });
  }
  void openPresetPreview({
    sections,
    section: group,
    index,
    use: (chosen, tab, options) => openTabTemplate(chosen, tab, { ...options, args: new PageArgs(args) }),
  });
}

/** A page of the web asks for the template with this id, and makes way for it. */
async function onWebStartDraw(message: string, closePage: () => void): Promise<void> {
  appLog(`_OnStartDraw: ${message}`);
  const id = wholeNumber(message);
  if (id === undefined) return;
  closePage();
  const template = homeCatalog.templateById(id);
  if (!template) return tellNotFound(id);
  await systemClock.sleep(500);
  openModelItem(template);
}

interface Origin {
  /** One of `EntrySource`. */
  source?: number;
  /** Its place in the list in which it was tapped. */
  listIndex?: number;
}

/** Opens a template by an id that came as a text; an unknown one changes nothing. */
export function openTemplateById(id: string | undefined, { source, listIndex }: Origin = {}): void {
  const template = homeCatalog.templateById(wholeNumber(id));
  const args = new PageArgs().set(entrySourceArg, source).set(listIndexArg, listIndex);
  if (template) openModelItem(template, { args });
}

export function openLink(address: string | undefined, modelId?: number): void {
  if (!address) return;
  if (modelId !== undefined) track('click_activity', { model_id: modelId });
  const isExternal = URL.canParse(address) && new URL(address).searchParams.get('external') === '1';
  if (isExternal) launchLink(address);
  else if (addressOf(address))
    void appRouter.push(webActivityRoute, { uri: address }, { VexaAI_OnStartDraw: onWebStartDraw });
}

/** Shows all templates of a tab. */
const openGroup = (tab: HomeTabModel): void => void appRouter.push(groupRoute, {}, tab);

/** Opens the tab with this name or id, wherever it is listed; an unknown one changes nothing. */
export function openHomeTab(wanted: { name: string } | { id: string | undefined }): void {
  const content = homeCatalog.content.peek();
  const text = 'name' in wanted ? wanted.name : wanted.id;
  if (content.kind !== 'loaded' || !text) return;
  const tabs = [...content.value.tabs, ...content.value.aiPhotoTabs];
  const tab = tabs.find(({ name, tabId }) => text === ('name' in wanted ? name : tabId));
  if (tab) openGroup(tab);
}

/** Does what a banner or an inspiration card promises. */
export function dispatchCardAction({ id, clickActionType, actionArgs }: TabBannerModel): void {
  if (id) track('AIDAUuser_Featspot_click', { featspot_id: id });
  const { modelId, tabId, url, navId } = actionArgs;
  if (clickActionType === CardAction.template) openTemplateById(modelId, { source: EntrySource.card });
  else if (clickActionType === CardAction.group) openHomeTab({ id: tabId });
  else if (clickActionType === CardAction.link) openLink(url, wholeNumber(modelId));
  else if (clickActionType === CardAction.appTab) selectHomeTabByNumber(navId);
}

/** Does what the header of a section on the home page promises. */
export function runTabHeaderAction(tab: HomeTabModel): void {
  const { index = CardAction.template } = tab;
  if (index === CardAction.template) openGroup(tab);
  else if (index === CardAction.link) openLink(tab.link);
  else if (index === CardAction.appTab) selectHomeTabByNumber(tab.nav);
}

/** Opens what a link into the app names. Gives false when the caller should try it in another way. */
export function handlePhotoLabLink({ pathname }: URL): boolean {
  const name = pathname.slice(pathname.lastIndexOf('/') + 1);
  if (pathname.includes('/photo-lab/img2img/')) {
    const template = homeCatalog.templateById(wholeNumber(name));
    if (template) openModelItem(template);
    return template !== undefined;
  }
  if (pathname.includes('/photo-lab/group/') && name) openHomeTab({ name: decoded(name) });
  return false;
}

function decoded(part: string): string {
  try {
    return decodeURIComponent(part);
  } catch {
    return part;
  }
}
