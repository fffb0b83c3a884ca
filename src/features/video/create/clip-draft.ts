import { computed, signal } from '../../../common/signals';
import type { Path } from '../../../platform/files';

/** What the user wants to see, as far as it has got. */
export class ClipDraft {
  readonly prompt = signal('');
  readonly picture = signal<Path | undefined>(undefined);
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
  }
}

/** Outlives the page, so that whoever leaves it finds everything again; cleared when the clip is being made. */
export const unsentDraft = new ClipDraft();
