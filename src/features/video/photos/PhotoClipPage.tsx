import { useEffect, useState } from 'react';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import type { PageProps } from '../../../navigation/route';
import {
  appRouter,
  customImageToVideoRoute,
  hugClipCreateRoute,
  imageToVideoDoubleGuideRoute,
  imageToVideoSingleGuideRoute,
} from '../../../navigation/routes';
import { haptics } from '../../../platform/haptics';
import { BackAppBar } from '../../../ui/BackAppBar';
import { SegmentedToggle } from '../../../ui/SegmentedToggle';
import { TabStack } from '../../../ui/TabStack';
import { isUserHelpPending } from '../../creation';
import { ClipSending, useClipSending } from '../sending';
import { FramedPhotoPanel } from './FramedPhotoPanel';
import { OnePhotoPanel } from './OnePhotoPanel';
import styles from './PhotoClipPage.module.css';
import { type Cropping, hasPairFirst, type PanelProps } from './panel';
import { wantedClip } from './photo-clip';
import { TwoPhotosPanel } from './TwoPhotosPanel';

type PhotoClipRoute = typeof customImageToVideoRoute | typeof hugClipCreateRoute;

function PhotoClipPage({ extra, close, route }: Omit<PageProps<PhotoClipRoute>, 'query'> & { route: PhotoClipRoute }) {
  const { template, picture } = extra;
  const texts = useTexts();
  const send = useClipSending(
    usePageState(() => new ClipSending()),
    { route, extra, close },
  );
  const [selected, setSelected] = useState(0);
  const [cropping, setCropping] = useState<Cropping>();
  const isPair = template.inputElement === 3;
  const order = picture || !hasPairFirst(template) ? (['one', 'two'] as const) : (['two', 'one'] as const);
  const panels = picture ? order.slice(0, 1) : order;
  const shown = panels[selected];

  const panel: PanelProps = {
    ...{ template, route, given: picture, setCropping },
    onGenerate: (clip) => send(wantedClip(clip, template)),
  };
  const views = {
    one: () => (route === customImageToVideoRoute ? <OnePhotoPanel {...panel} /> : <FramedPhotoPanel {...panel} />),
    two: () => <TwoPhotosPanel {...panel} />,
  };

  // Runs again when the guide has closed.
  const [isGuided, setGuided] = useState(false);
  useEffect(() => setGuided(!isUserHelpPending('hugCreateGuide')), []);

  const help = isGuided && !isPair && !cropping && (
    <button
      className={styles.help}
      aria-label={texts.uploadingTips}
      onClick={() => {
        haptics.light();
        void appRouter.push(shown === 'two' ? imageToVideoDoubleGuideRoute : imageToVideoSingleGuideRoute);
      }}
    >
      <span>?</span>
    </button>
  );

  return (
    <div className={styles.page}>
      <BackAppBar
        title={!cropping && template.name}
        leading={cropping && <span />}
        actions={help}
        onBack={() => {
          cropping?.end();
          return !cropping;
        }}
      />
      {panels.length > 1 && !isPair && !cropping && (
        <div className={styles.tabs}>
          <SegmentedToggle
            name={texts.choosePhoto}
            labels={panels.map((each) => texts.photoCount(each === 'one' ? 1 : 2))}
            selected={selected}
            onChange={setSelected}
          />
        </div>
      )}
      <TabStack selected={selected} tabs={panels.map((each) => views[each])} />
    </div>
  );
}

/** Makes a clip from one photo that may be cut, or from two, and from what the user says of it. */
export const CustomPhotoClipPage = (props: PageProps<typeof customImageToVideoRoute>) => (
  <PhotoClipPage {...props} route={customImageToVideoRoute} />
);

/** Makes a clip from two photos, or from one in a frame. */
export const HugClipPage = (props: PageProps<typeof hugClipCreateRoute>) => (
  <PhotoClipPage {...props} route={hugClipCreateRoute} />
);
