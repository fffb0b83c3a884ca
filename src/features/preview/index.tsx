import type { HomeTabModel } from '../../data/home-config';
import { showPopupRoute } from '../../ui/dialogs';
import { PresetPreviewDialog } from './PresetPreviewDialog';
import type { UseTemplate } from './PresetPreviewPage';
import { PresetPreview } from './preset-preview';

interface PreviewOptions {
  /** All sections of the list, through which the user can go on. */
  sections: readonly HomeTabModel[];
  /** The first page: a section's template with this place. */
  section: HomeTabModel;
  index: number;
  /** Starts what a page shows. */
  use: UseTemplate;
}

/** Shows templates as large as the screen, one a page, from the card that was tapped on. Ends when it is closed. */
export async function openPresetPreview({ sections, section, index, use }: PreviewOptions): Promise<void> {
  const preview = new PresetPreview(sections, section, index);
  await showPopupRoute<undefined>(
    (close) => <PresetPreviewDialog preview={preview} use={use} close={() => close()} />,
    { name: '/preview-dialog', barrierColor: '#0000008a', duration: 300 },
  );
  await preview.close();
}
