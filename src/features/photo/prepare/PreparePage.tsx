import { useEffect, useState } from 'react';
import { signal, useValue } from '../../../common/signals';
import { usePageSignal } from '../../../navigation/NavigatorView';
import type { PageProps } from '../../../navigation/route';
import type { prepareRoute } from '../../../navigation/routes';
import { CoupleLayout } from './CoupleLayout';
import { CropLayout } from './CropLayout';
import { FrameLayout } from './FrameLayout';
import { generate, type Phase } from './generate';
import { type LayoutProps, layoutOf } from './layout';
import { isPresetModelId } from './preset';

/** Lets the user frame the photos for a template and say what it needs to know, and has them drawn. */
export function PreparePage({ extra, close }: PageProps<typeof prepareRoute>) {
  const { template, photos } = extra;
  const page = usePageSignal();
  const [phase] = useState(() => signal<Phase>('idle'));
  const isLeaving = useValue(phase) === 'leaving';
  // The code of the next page comes while there is time, and is there should the network go.
  useEffect(() => void import('../result/ResultPage').catch(() => undefined), []);
  const [layout] = useState(() => layoutOf(template, isPresetModelId(template)));
  const props: LayoutProps = {
    ...{ template, photos, isLeaving },
    onGenerate: (cut, choices = {}) => void generate({ extra, close, page, phase, choices, cut }),
  };
  if (layout === 'cropTool') return <CropLayout {...props} />;
  if (layout === 'couple') return <CoupleLayout {...props} />;
  return <FrameLayout {...props} asks={layout} />;
}
