import { CardAction, TemplateId } from '../../src/data/codes.ts';
import { blurHash, mediaPath } from './media.ts';

interface Pictures {
  /** A picture, or a clip with its still. */
  cover: string;
  hash?: string;
  /** The photo from before the change, or the still of a clip. */
  before?: string;
}

const card = (
  category: string,
  name: string,
  title: string,
  { cover, hash = cover, before }: Pictures,
  to: object,
) => ({
  category,
  name,
  title,
  sub_title: title,
  btn_text: 'Try it',
  cover_image_url: mediaPath(cover),
  cover_image_blur_hash: blurHash(hash),
  ...(before && { original_cover_image_url: mediaPath(before), original_cover_image_blur_hash: blurHash(before) }),
  click_action_type: 'tab_name' in to ? CardAction.group : CardAction.template,
  action_args: JSON.stringify(to),
});

const whale = 'inspiration/paper-whale';

/** The large cards that the app shows by itself once a week. */
export const openScreenCards = [
  card(
    'Photo Style',
    'Golden Hour',
    'Evening sun for any photo',
    { cover: 'covers/golden-hour.webp', before: 'covers/golden-hour-before.webp' },
    { model_id: '101' },
  ),
  card('Photo Style', 'Moonwalker', 'A weekend on the moon', { cover: 'covers/moonwalker.webp' }, { model_id: '115' }),
  card(
    'Video',
    'Text to Video',
    'A whale over the rooftops',
    { cover: `${whale}.mp4`, hash: `${whale}.webp`, before: `${whale}.webp` },
    { model_id: String(TemplateId.textToVideo) },
  ),
  card(
    'Trending',
    'Portraits',
    'Looks that everybody tries',
    { cover: 'covers/wildflower.webp' },
    { tab_name: 'Portraits' },
  ),
];
