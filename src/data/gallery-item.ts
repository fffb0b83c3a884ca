import {
  bool,
  type Codec,
  converted,
  type Infer,
  int,
  listOf,
  oneOf,
  optional,
  real,
  record,
  required,
  text,
} from '../common/record';
import { drawStatus } from './draw-status';

/** The cover of a clip that was made without a picture. */
export const textOnlyCover = 'assets/images/img_t2v_cover.jpg';

/** How far a video work was when it was stored; -1 stands for what isn't known. */
const storedProgress = record({
  /** From 0 to 1. */
  progress: optional('ps', real, 0),
  inLine: optional('il', int, 0),
  secondsLeft: optional('ts', int, 0),
  minSecondsLeft: optional('m_ts', int, 0),
  extra: optional('extra', record({ status: required('status', drawStatus), taskIndex: required('taskIndex', int) })),
});
type StoredProgress = Infer<typeof storedProgress>;

const noProgress: StoredProgress = { progress: 0, inLine: -1, secondsLeft: -1, minSecondsLeft: -1, extra: undefined };

const videoDrawType = oneOf('video-video', 'image2-video', 'text2-video');
/** What a clip was made from. */
export type VideoDrawType = Infer<typeof videoDrawType>;

/** What the user has asked for, besides the template. */
interface GalleryItemExtra {
  positivePrompt?: string | undefined;
  picturePath?: string | undefined;
  isSingleImage?: boolean | undefined;
}

const extras: Record<VideoDrawType, Codec<GalleryItemExtra>> = {
  'video-video': record({}),
  'image2-video': record({ positivePrompt: optional('pp', text), isSingleImage: optional('sim', bool) }),
  'text2-video': record({ positivePrompt: optional('pp', text), picturePath: optional('op', text) }),
};

/** `statusCode` of a work. */
export const WorkStatus = { ready: 0, rendering: 1, completed: 2, error: 3 } as const;

const fields = record({
  /** The backend's id of the render. */
  id: optional('id', text),
  /** The templates used. */
  renderConfig: optional('render_conf_data', listOf(record({ id: required('model_id', text) })), []),
  /** The user's own picture or clip; empty when there is none. */
  originPath: optional('op', text, ''),
  /** The finished clip on the device. */
  targetPath: optional('tp', text),
  /** The finished clip at the backend. */
  targetUrl: optional('tu', text),
  coverPath: optional('cp', text, textOnlyCover),
  /** The finished clip's first frame. */
  targetCoverPath: optional('target_cp', text),
  originWidth: optional('ow', int, 0),
  originHeight: optional('oh', int, 0),
  /** Milliseconds. */
  originDuration: optional('od', int, 0),
  containsAudio: optional('contains_audio', bool, false),
  /** One of `WorkStatus`. */
  statusCode: optional('sc', int, 0),
  progress: optional('ps', storedProgress, noProgress),
  createdAt: optional('ca', int, 0),
  /** The template's name. */
  modelName: required('md', text),
  from: optional('from', oneOf('CREATE', 'RESULT'), 'CREATE'),
  drawType: optional('draw_type', videoDrawType, 'video-video'),
  extra: optional(
    'extra',
    converted<GalleryItemExtra>(
      (value) => value as object,
      (value) => value,
    ),
  ),
  /** The user has opened the finished work. */
  isRead: optional('is_read', bool, false),
});

/** One video work as it is stored. It never changes: a changed work is a new item. */
export type GalleryItem = Infer<typeof fields>;

export const galleryItem: Codec<GalleryItem> = {
  read(value) {
    const item = fields.read(value);
    return item.extra ? { ...item, extra: extras[item.drawType].read(item.extra) } : item;
  },
  write: (item) =>
    fields.write(item.extra ? { ...item, extra: extras[item.drawType].write(item.extra) as object } : item),
};

/** A new work: what isn't given is as in a stored one that says nothing of it. */
export const newGalleryItem = (given: Partial<GalleryItem> & Pick<GalleryItem, 'modelName'>): GalleryItem => ({
  ...fields.read({ md: given.modelName }),
  ...given,
});

export const renderOrder = record({
  /** The backend makes one clip of all requests with the same id. */
  orderId: required('order_id', text),
  /** Seconds of the finished clip, where the user can choose. So it is with `isHd`. */
  length: optional('length', int),
  isHd: optional('hd', bool),
  musicUrl: optional('music_url', text),
  item: required('item', galleryItem),
});
/** A work that the backend hasn't taken yet, with all that is needed to ask for it again. */
export type RenderOrder = Infer<typeof renderOrder>;
