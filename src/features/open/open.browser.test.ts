import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { loaded } from '../../common/load-state';
import { signal } from '../../common/signals';
import { type DrawModel, makeDrawModel } from '../../data/draw-model';
import { homeTabModel } from '../../data/home-config';
import type { Layer } from '../../navigation/navigator';
import {
  entrySourceArg,
  groupIdArg,
  imagePathArg,
  modelIdArg,
  PageArgs,
  promptArg,
  resultSourceArg,
  returnsArg,
} from '../../navigation/page-args';
import { appRouter, goHome } from '../../navigation/routes';
import { preferences } from '../../platform/preferences';
import { homeTabs, selectHomeTab } from '../home-tabs';
import {
  dispatchCardAction,
  handlePhotoLabLink,
  openLink,
  openModelItem,
  openTabTemplate,
  runTabHeaderAction,
} from './index';

const world = vi.hoisted(() => ({
  pick: vi.fn(),
  pickVideo: vi.fn(),
  refusal: vi.fn(),
  content: undefined as unknown,
}));
vi.mock('../../ui/toasts', async (original) => ({
  ...(await original<object>()),
  showToast: world.refusal,
}));
vi.mock('../../media/picker/pick-photo', () => ({ pickPhotoWithSamples: world.pick }));
vi.mock('../../media/videos/pick', () => ({ pickAndCheckVideo: world.pickVideo }));
vi.mock('../catalog', () => ({
  templateUses: undefined,
  homeCatalog: {
    get content() {
      return world.content;
    },
    templateById: (id: number) => [textToVideo, tool].find((template) => template.id === id),
  },
}));

const textToVideo = makeDrawModel({ id: 30013, type: 2 });
const tool = makeDrawModel({ id: 30001 });
const tabOf = (name: string, more = {}) => homeTabModel.read({ tab_name: name, tab_id: `id-${name}`, ...more });
const opened = vi.spyOn(window, 'open').mockReturnValue(null);

beforeAll(() => preferences.load());
beforeEach(() => {
  world.content = signal(
    loaded({ tabs: [tabOf('Trending')], aiPhotoTabs: [tabOf('Portrait set'), tabOf('Nameless', { tab_id: '' })] }),
  );
  vi.clearAllMocks();
  goHome();
  selectHomeTab(0);
});

/** Where the user is after a tap. */
function place(): string {
  if (opened.mock.calls.length) return `outside: ${opened.mock.calls[0]?.[0]}`;
  const layer = appRouter.top;
  const extra = layer?.content.kind === 'page' ? layer.content.props.extra : undefined;
  return [layer?.name, extra?.name ?? homeTabs.selected.peek()].join(' ');
}

test.each([
  [0, { modelId: '30013' }, '/Zarn/text2video 0'],
  [0, { modelId: 'abc' }, '/ 0'],
  [1, { tabId: 'id-Portrait set' }, '/group Portrait set'],
  [1, {}, '/ 0'],
  [1, { tabId: '' }, '/ 0'],
  [2, { url: 'https://a.example/x?external=1' }, 'outside: https://a.example/x?external=1'],
  [2, { url: 'https://a.example/x' }, '/web/activity 0'],
  [2, { url: 'javascript:alert(1)' }, '/ 0'],
  [2, { url: 'javascript:alert(1)//?external=1' }, '/ 0'],
  [2, {}, '/ 0'],
  [4, { navId: 2 }, '/ 1'],
  [4, { navId: 3 }, '/ 0'],
  [7, { modelId: '30013' }, '/ 0'],
])('a card with action %i and %o leads to "%s"', (clickActionType, target, expected) => {
  const none = { url: undefined, modelId: undefined, tabName: undefined, tabId: undefined, modelType: undefined };
  const actionArgs = { ...none, navId: undefined, ...target };
  dispatchCardAction({ id: 'card', clickActionType, actionArgs } as Parameters<typeof dispatchCardAction>[0]);
  expect(place()).toBe(expected);
});

test.each([
  [{}, '/group Trending'],
  [{ index: 4, nav: 2 }, '/ 1'],
  [{ index: 2, link: 'https://a.example' }, '/web/activity 0'],
  [{ index: 3 }, '/ 0'],
])('the header of a section with %o leads to "%s"', (more, expected) => {
  runTabHeaderAction(tabOf('Trending', more));
  expect(place()).toBe(expected);
});

test.each([
  ['/photo-lab/img2img/30013', true, '/Zarn/text2video 0'],
  ['/photo-lab/img2img/99', false, '/ 0'],
  ['/photo-lab/img2img/x', false, '/ 0'],
  ['/photo-lab/group/Portrait%20set', false, '/group Portrait set'],
  ['/photo-lab/group/%zz', false, '/ 0'],
  ['/elsewhere/30013', false, '/ 0'],
])('the link %s is handled: %s', (path, isHandled, expected) => {
  expect(handlePhotoLabLink(new URL(path, 'https://app.example'))).toBe(isHandled);
  expect(place()).toBe(expected);
});

test('a clip that is made again begins with its prompt and picture', () => {
  const args = new PageArgs().set(promptArg, 'A lighthouse').set(imagePathArg, '/a.jpg').set(resultSourceArg, 'list');
  openModelItem(textToVideo, { args });
  const { content } = appRouter.top ?? {};
  expect(content?.kind === 'page' && content.props.extra).toEqual({
    template: textToVideo,
    source: 'list',
    prompt: 'A lighthouse',
    picture: '/a.jpg',
  });
});

test.each<[string, Partial<DrawModel>, string]>([
  ['two people', { inputElement: 1 }, '/Zarn/ai_hug_create'],
  ['two people and a sentence', { inputElement: 1, supportCustom: true }, '/Zarn/custom_i2v_create'],
  ['one photo', { inputElement: 2 }, '/Zarn/ai_hug_create'],
  ['a clip that is there', { inputElement: 0 }, '/Zarn/create'],
  ['a clip that will not do', { inputElement: 0, name: 'refused' }, '/'],
])('a clip made from %s begins on its page', async (_, given, path) => {
  const { name } = given;
  world.pickVideo.mockResolvedValue(name ? undefined : { file: '/clip.mp4' });
  openModelItem(makeDrawModel({ id: 307, type: 2, ...given }), { args: new PageArgs().set(returnsArg, true) });
  await vi.waitFor(() => expect(appRouter.currentRouteName).toBe(path));
  const { content } = appRouter.top ?? {};
  if (path !== '/') expect(content?.kind === 'page' && content.props.extra).toMatchObject({ isForCaller: true });
});

test('only a video template makes a clip', () => {
  openModelItem(makeDrawModel({ id: 30013, type: 0 }));
  expect(world.refusal).toHaveBeenCalledOnce();
  expect(place()).toBe('/ 0');
});

test('a template in the preview of its tab starts from there; only the one shown counts as used', () => {
  const used = vi.fn();
  const args = new PageArgs(new PageArgs().set(groupIdArg, 'id-Before')).set(resultSourceArg, 'search');
  openTabTemplate(textToVideo, tabOf('Video'), { args, isFromGroup: true, onUse: used });
  expect(used).not.toHaveBeenCalled();
  expect(place()).toBe('/Zarn/text2video 0');
  expect([args.get(resultSourceArg), args.get(groupIdArg)]).toEqual(['home', 'id-Video']);
  openTabTemplate(tool, tabOf('Photo'), { onUse: used });
  expect(used).toHaveBeenCalledOnce();
});

test.each<[string, object, Partial<DrawModel>, string]>([
  ['shows it among the others first', {}, {}, '/preview-dialog'],
  ['opens it at once in the spotlight', { layout: 8 }, {}, '/Zarn/text2video'],
  ['opens it at once among tools', { content_attr: 2 }, {}, '/Zarn/text2video'],
  ['lets a photo come alive at once', {}, { id: 40000, inputElement: 2 }, '/Zarn/ai_hug_create'],
])('a card of home %s', (_, tab, given, path) => {
  const template = { ...textToVideo, ...given };
  const group = { ...tabOf('Video', tab), models: [template] };
  openModelItem(template, { group, sections: [group] });
  expect(appRouter.currentRouteName).toBe(path);
});

test('a page of the web makes way for the template that it names', async () => {
  function ask(message: string): void {
    openLink('https://a.example');
    const { content, close } = appRouter.top as Layer;
    if (content.kind === 'page') content.props.extra.VexaAI_OnStartDraw(message, close);
  }
  ask('abc');
  expect(place()).toBe('/web/activity 0');
  ask('99');
  expect(world.refusal).toHaveBeenCalledWith('Model not found 99');
  goHome();
  ask('30013');
  expect(place()).toBe('/ 0');
  await vi.waitFor(() => expect(place()).toBe('/Zarn/text2video 0'));
});

test('what is known of a tap already stays as it is', () => {
  const args = new PageArgs().set(entrySourceArg, 3).set(modelIdArg, 7);
  openModelItem(textToVideo, { group: tabOf('Video'), args });
  expect([modelIdArg, groupIdArg, entrySourceArg].map((key) => args.get<unknown>(key))).toEqual([7, 'id-Video', 3]);
});

test.each<[string, Partial<DrawModel>, unknown, string]>([
  ['a style asks for a photo first', {}, [{ path: '/a.jpg' }], '/prepare /a.jpg'],
  ['one of a couple asks on its page', { modelType: 2 }, undefined, '/prepare '],
  ['without a photo nothing opens', {}, undefined, '/ '],
  ['the magic brush asks for a photo first', { id: 30001 }, [{ path: '/a.jpg' }], '/magic /a.jpg'],
  ['one that is drawn from a stored face asks for none', { modelType: 6 }, undefined, '/prepare-diylab '],
  ['the lab opens by itself', { id: 40000, modelType: 5 }, undefined, '/diy-lab '],
])('%s', async (_, given, picked, expected) => {
  world.pick.mockResolvedValue(picked);
  openModelItem(makeDrawModel({ id: 12, ...given }));
  await vi.waitFor(() => expect(`${appRouter.currentRouteName} ${photosOf(appRouter.top)}`).toBe(expected));
});

function photosOf(layer = appRouter.top): string {
  const extra = layer?.content.kind === 'page' ? layer.content.props.extra : undefined;
  return extra?.photos?.join() ?? extra?.photo ?? '';
}
