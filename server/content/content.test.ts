import { existsSync, readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { listOf } from '../../src/common/record.ts';
import { drawModel } from '../../src/data/draw-model.ts';
import { homeConfig } from '../../src/data/home-config.ts';
import { reasons } from '../pictures/refusal.ts';
import { activity } from './activity.ts';
import hashes from './blur-hashes.json' with { type: 'json' };
import { clipMessages } from './clip-messages.ts';
import { editorPacks, stickers } from './editor.ts';
import { home } from './home.ts';
import { inLanguage, translations } from './language.ts';
import { searchInfo } from './search.ts';
import { templates } from './templates.ts';
import * as toolOptions from './tool-options.ts';
import { promisedFilm, videoSamples } from './video-samples.ts';

const { diyConfig, hairOptions, muscleOptions, dressUpOptions, makeupOptions, expressions, bodyContourModes } =
  toolOptions;
const looks = [...hairOptions, ...muscleOptions, ...dressUpOptions, ...makeupOptions];
/** What the app sends back as its user has read it. */
const sentBack = [
  ...expressions.map(({ expression }) => expression),
  ...bodyContourModes.map(({ mode }) => mode),
  ...['Subtle', 'Medium', 'Strong'],
];

/** All addresses within a value that begin as given. */
const addresses = (value: unknown, start: string) => [
  ...new Set(JSON.stringify(value).match(new RegExp(`(?<=")${start}/[^"]+`, 'g'))),
];
const asset = (name: string) => JSON.parse(readFileSync(`assets/config/${name}.json`, 'utf8'));

describe('what the backend serves', () => {
  it('is read by the app without a complaint', () => {
    expect(homeConfig.read({ ...home, model_url: '/' }).tabs).toHaveLength(home.tabs.length);
    // Some looks of the tools are templates as well.
    const all = [...new Set<object>([...templates, ...looks])];
    const ids = listOf(drawModel)
      .read(all)
      .map(({ id }) => id);
    expect(new Set(ids).size).toBe(all.length);
  });

  it('names only templates that exist, but for the one that home leaves out', () => {
    const known = new Set(templates.map(({ model_id }) => String(model_id)));
    const { tabs, ai_photo_tabs, ai_video_tabs, ai_filter_tabs } = home;
    const named = [...tabs, ...ai_photo_tabs, ...ai_video_tabs, ...ai_filter_tabs].flatMap((tab) => tab.model_id_list);
    expect(named.filter((id) => !known.has(id))).toEqual(['999999']);
    expect(searchInfo().search_info.filter(({ model_id }) => !known.has(model_id))).toEqual([]);
  });

  it('shows no template twice on the first screens of home', () => {
    const first = home.tabs.slice(0, 6).flatMap((tab) => tab.model_id_list);
    expect(first).toEqual([...new Set(first)]);
  });

  it.each(Object.entries(translations))(
    'has all that it shows in the language "%s", and no more',
    (language, texts) => {
      const names = [
        ...home.tabs.map((tab) => tab.tab_name).filter((name) => !['In Preparation', 'Tools'].includes(name)),
        ...[...templates, ...looks].map((template) => template.model_name),
        ...home.intro_list.map(({ title }) => title),
        ...[activity, ...Object.values(clipMessages)].map(({ title }) => title),
        ...videoSamples.flatMap(({ name, prompt }) => [name, prompt]),
        ...[...diyConfig.style_list, ...diyConfig.theme_list].map(({ name }) => name),
        ...sentBack,
        ...reasons,
      ];
      expect(names.filter((text) => !texts[text])).toEqual([]);
      const english = JSON.stringify([
        home,
        templates,
        looks,
        videoSamples,
        diyConfig,
        clipMessages,
        sentBack,
        reasons,
      ]);
      expect(Object.keys(texts).filter((text) => !english.includes(JSON.stringify(text)))).toEqual([]);
      expect(sentBack.map((name) => toolOptions.optionReadAs(texts[name]))).toEqual(sentBack);
      expect(inLanguage(home, language).tabs[1]).toMatchObject({ tab_name: 'New', local_tab_name: texts.New });
      expect(inLanguage(templates, language)[0]?.model_name).toBe(texts['Golden Hour']);
      expect(inLanguage(videoSamples, language).map(({ prompt }) => promisedFilm(prompt))).toContain('lighthouse');
    },
  );

  it('has every picture and clip that it names, and a placeholder for every picture', () => {
    const served = addresses([home, templates, videoSamples, toolOptions, editorPacks, stickers], '/media');
    expect(served.filter((address) => !existsSync(`server${address}`))).toEqual([]);
    const known = hashes as Record<string, string>;
    const pictures = served.filter((address) => address.endsWith('.webp'));
    expect(pictures.filter((address) => !known[address.slice('/media/'.length)])).toEqual([]);
  });
});

describe('what the app has with it for a start without a network', () => {
  it('is read without a complaint and needs no other files', () => {
    const [config, models] = [homeConfig.read(asset('home')), listOf(drawModel).read(asset('models'))];
    const known = new Set(models.map(({ id }) => String(id)));
    expect(config.tabs.flatMap((tab) => tab.modelIdList).filter((id) => !known.has(id))).toEqual([]);
    const files = [asset('home'), asset('models')];
    expect(addresses(files, '/media')).toEqual([]);
    expect(addresses(files, 'assets').filter((file) => !existsSync(file))).toEqual([]);
  });
});
