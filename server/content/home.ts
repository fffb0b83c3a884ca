import packageInfo from '../../package.json' with { type: 'json' };
import { CardAction, TabType, TemplateId } from '../../src/data/codes.ts';
import { interests } from './interests.ts';
import { blurHash, mediaPath, slugOf } from './media.ts';
import { openScreenCards } from './open-screen.ts';
import { photoStyles } from './photo-styles.ts';
import { portraitGroups } from './portrait-sets.ts';
import { specialStyles } from './special-styles.ts';

/** The features that a section's templates can belong to. */
const Area = { filter: 0, photo: 1, editor: 2, video: 3 } as const;

/** How a section lays out its cards. */
const Layout = {
  row: 0,
  dense: 1,
  small: 2,
  groupsOfFive: 3,
  twoRows: 4,
  squares: 5,
  wide: 6,
  wideRow: 7,
  spotlight: 8,
  sixCards: 9,
} as const;

/** An action that this version of the app doesn't know. */
const unknownAction = 5;

const textToVideo = String(TemplateId.textToVideo);
const clips = ['40000', '307', '311', '301', '302', '310', '303', '309', '304', '308', '305', '306', '312'];

const picture = (file: string) => ({ cover_image_url: mediaPath(file), cover_image_blur_hash: blurHash(file) });

/** A card that leads somewhere; its target travels as JSON within a text. */
const card = (id: string, title: string, file: string, action: number, target: object, more: object = {}) => ({
  id,
  title,
  ...picture(file),
  click_action_type: action,
  action_args: JSON.stringify(target),
  ...more,
});

const banner = (id: string, title: string, subTitle: string, button: string, action: number, target: object) =>
  card(id, title, `banners/${id}.webp`, action, target, {
    sub_title: subTitle,
    btn_text: button,
    material_width_height_ratio: '3:2',
  });

const inspiration = (id: string, title: string, kind: number, action: number, target: object, more?: object) =>
  card(id, title, `inspiration/${id}.webp`, action, target, {
    content_type: kind,
    material_width_height_ratio: '2:3',
    ...more,
  });

const tab = (name: string, ids: string[], more: object = {}) => ({
  tab_name: name,
  tab_id: slugOf(name),
  model_id_list: ids,
  ...more,
});

const portraitTabs = portraitGroups.map(({ name, templates }) =>
  tab(
    name,
    templates.map(({ model_id }) => String(model_id)),
    { content_attr: Area.photo },
  ),
);
/** What home and the lists show. The backend adds `model_url`, the address of its templates. */
export const home = {
  last_update_time: 1_767_000_000,
  intro_list: interests,
  open_screen_list: openScreenCards,
  app_version_info: {
    current_version: packageInfo.version,
    min_version: '1.0.0',
    notice_text: 'A new version is here',
  },
  /** Styles whose strength can be chosen. Nobody is half small, and the lab asks for other things. */
  imagination_models: [...photoStyles, ...specialStyles]
    .map(({ template }) => String(template.model_id))
    .filter((id) => !['130', '134'].includes(id)),
  tabs: [
    tab('Featured', [], {
      tab_type: TabType.banners,
      banners: [
        banner('one-line-film', 'A film from one line', 'Write it, watch it', 'Try it', CardAction.template, {
          model_id: textToVideo,
        }),
        banner('trending-now', 'Trending now', 'Looks that everybody tries', 'See all', CardAction.group, {
          tab_id: 'trending',
        }),
        banner('your-works', 'All that you made', 'Your pictures and clips in one place', 'Open', CardAction.appTab, {
          nav_id: 2,
        }),
        card(
          'chase-the-light',
          'Chase the light',
          'covers/northern-lights-wide.webp',
          CardAction.link,
          { url: '/activity/' },
          {
            sub_title: 'One photo, three skies',
            btn_text: 'Open',
            material_width_height_ratio: '3:2',
          },
        ),
        banner('from-the-future', 'From the future', 'For a later version', 'Open', unknownAction, {}),
      ],
    }),
    // Down to the portraits no template stands in two sections.
    tab('New', ['101', '30001', '102', '134', '130', '135', '104', '129', '107', '131', '108', '132', '133']),
    tab('Video', [textToVideo, ...clips], { layout: Layout.dense, content_attr: Area.video }),
    tab('Inspiration', [], {
      tab_type: TabType.inspiration,
      inspires: [
        inspiration('moon-holiday', 'A weekend on the moon', 0, CardAction.template, { model_id: '115' }),
        inspiration(
          'paper-whale',
          'A whale over the rooftops',
          5,
          CardAction.template,
          { model_id: textToVideo },
          {
            cover_video_url: mediaPath('inspiration/paper-whale.mp4'),
          },
        ),
        inspiration('album', 'An old album in color', 0, CardAction.template, { model_id: '755' }),
        inspiration('profile', 'A new profile picture', 1, CardAction.group, { tab_id: 'portraits' }),
        inspiration('street', 'Your street after midnight', 0, CardAction.template, { model_id: '102' }),
      ],
    }),
    tab('Trending', ['109', '110', '115', '112', '123', '114', '117', '116', '124', '106'], {
      layout: Layout.groupsOfFive,
    }),
    tab('Portraits', ['120', '125', '121', '126', '105', '113'], {
      layout: Layout.sixCards,
      content_attr: Area.photo,
    }),
    ...portraitTabs,
    tab('On Paper', ['111', '119', '122', '118', '103'], { layout: Layout.small }),
    tab('A New You', ['31005', '31303', '31207', '31104', '31006', '31201'], {
      layout: Layout.squares,
      content_attr: Area.editor,
    }),
    // One template of this list doesn't exist.
    tab('Quick Fixes', ['755', '30006', '999999', '30003', '30004', '30014'], {
      layout: Layout.squares,
      content_attr: Area.editor,
    }),
    tab('Great Outdoors', ['128', '101', '109', '116'], {
      layout: Layout.wide,
      select_cover_image_indexes: [0, 1, 1, 1],
    }),
    tab('Museum Pieces', ['111', '113', '106', '119', '105', '122', '110', '118', '103', '124'], {
      layout: Layout.twoRows,
      select_cover_image_indexes: [0, 0, 0, 0, 0, 0, 0, 0, 0, 0],
    }),
    tab('Quiet Moments', ['126', '107', '125', '117', '104', '108'], { layout: Layout.wideRow }),
    tab('Look of the Week', ['109'], { layout: Layout.spotlight, select_cover_image_indexes: [1] }),
    tab('In Preparation', ['105', '122'], { is_hidden: true }),
    tab('Tools', ['30003', '30004']),
  ],
  // The last one is for a picture of a portrait style: what else to make of the photo.
  ai_photo_tabs: [...portraitTabs, tab('Portrait Pack', ['120', '125', '121', '126'], { content_attr: Area.photo })],
  ai_video_tabs: [
    tab('Trend', ['302', textToVideo, '40000', '306'], { content_attr: Area.video }),
    tab('Seasons', ['303', '304'], { content_attr: Area.video }),
    tab('Dreams', ['301', '305', '306'], { content_attr: Area.video }),
    tab('Together', ['307', '308', '309'], { content_attr: Area.video }),
    tab('Drawn', ['310', '311', '312'], { content_attr: Area.video }),
  ],
  ai_filter_tabs: [
    tab('Light', ['101', '120', '107', '109', '104', '126', '105', '108', '117', '128', '116', '121']),
    tab('Art', ['113', '119', '111', '123', '106', '103', '124', '122', '118', '110', '114', '112']),
    tab('Worlds', ['102', '115', '116', '109', '112', '114', '104', '124', '132', '117', '133', '107']),
    tab('People', ['127', '130', '135', '125', '120', '121', '123', '108', '131', '126', '129', '101', '128']),
    tab('Featured', ['101', '102']),
  ],
};
