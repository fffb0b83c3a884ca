import { computed, signal } from '../../../common/signals';
import type { Path } from '../../../platform/files';

export const clipLengths = [4, 8] as const;
export type ClipLength = (typeof clipLengths)[number];

/** What the user wants to see, as far as it has got. */
export class ClipDraft {
  readonly prompt = signal('');
  readonly picture = signal<Path | undefined>(undefined);
  /** In seconds. */
  readonly length = signal<ClipLength>(4);
  /** A sentence or a picture will do. */
  readonly isReady = computed(() => this.prompt.value.trim() !== '' || this.picture.value !== undefined);
  /** It is on its way to the backend. */
  readonly isSending = signal(false);

  constructor(prompt = '', picture?: Path) {
    this.prompt.value = prompt;
    this.picture.value = picture;
  }

  clear(): void {
    this.prompt.value = '';
    this.picture.value = undefined;
    this.length.value = 4;
  }
}

/** Outlives the page, so that whoever leaves it finds everything again; cleared when the clip is being made. */
export const unsentDraft = new ClipDraft();
