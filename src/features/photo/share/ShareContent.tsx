/*
 * Draws the large part of the share page for the chosen view. Signals of `SharePageState` drive
 * it, so a finished clip or a new decoration appears without a change of view. `Clip` follows the
 * clip's state from the progress ring to the player, or to a button that starts the making again.
 */
import { type CSSProperties, useState } from 'react';
import { type ReadonlySignal, useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { appPrefs } from '../../../data/settings';
import { useTexts } from '../../../l10n/texts';
import { CompareView } from '../../../media/compare/CompareView';
import { VideoView } from '../../../media/players/VideoView';
import { haptics } from '../../../platform/haptics';
import type { VideoPlayer } from '../../../platform/video-player';
import { track } from '../../../tracking/events';
import { AppImage } from '../../../ui/AppImage';
import { LoadingStars } from '../../../ui/LoadingStars';
import { ProgressRing } from '../../../ui/ProgressRing';
import styles from './ShareContent.module.css';
import type { SharePageState } from './share-state';
import type { ShareView } from './views';

interface ShareContentProps {
  share: SharePageState;
  view: ShareView;
}

/** The picture in one of its forms. */
export function ShareContent({ share, view }: ShareContentProps) {
  return (
    <div className={styles.view}>
      {view === 'video' && <Clip share={share} />}
      {view === 'compare' && <Comparison share={share} />}
      {view === 'original' && <Picture source={share.picture} />}
      {view === 'decorate' && <Decorated share={share} />}
    </div>
  );
}

const Picture = ({ source }: { source: string }) => <AppImage source={source} fit="contain" placeholder={null} />;

/**
 * Shows the plain picture as long as there is no decoration.
 */
const Decorated = ({ share }: { share: SharePageState }) => (
  <Picture source={useValue(share.decorated) ?? share.picture} />
);

function Comparison({ share: { kind, photo, picture, size } }: { share: SharePageState }) {
  // A `diylab` picture is not compared by sweeping; its photo stands in a small inset, as in the
  // file that `drawInset` writes.
  if (kind !== 'diylab') {
    return <CompareView first={photo} second={picture} fit="contain" sweeps={100} loading={<LoadingStars />} />;
  }
  // The stylesheet gets the width over the height: 768 by 1024 gives 0.75. The cast is needed
  // because `CSSProperties` knows no custom properties.
  return (
    <div className={styles.frame} style={{ '--ratio': size.width / size.height } as CSSProperties}>
      <Picture source={picture} />
      <AppImage source={photo} className={styles.inset} />
    </div>
  );
}

function Clip({ share: { clip, photo } }: { share: SharePageState }) {
  const texts = useTexts();
  const state = useValue(clip.state);
  // Of the states that are left, only `failed` gets the button; `none` shows the ring just as
  // `making` does.
  if (state.kind === 'ready') return <PlayingClip player={state.player} onSound={(isOn) => clip.setSound(isOn)} />;
  return (
    <div className={styles.making}>
      <Picture source={photo} />
      {state.kind === 'failed' ? (
        <button className={styles.failed} onClick={() => acceptTap() && void clip.make()}>
          <img src="/assets/images/ic_redo.png" width={70} alt="" />
          {texts.tapToRestart}
        </button>
      ) : (
        <Progress progress={clip.progress} />
      )}
    </div>
  );
}

const Progress = ({ progress }: { progress: ReadonlySignal<number> }) => (
  <ProgressRing progress={useValue(progress)} size={80} strokeWidth={7} />
);

function PlayingClip({ player, onSound }: { player: VideoPlayer; onSound(isOn: boolean): void }) {
  const texts = useTexts();
  // The getter is passed as the initializer, so the stored setting is read once. From then on
  // `toggle` keeps the display, the setting and the player in step.
  const [hasSound, setSound] = useState(appPrefs.shareMusic.get);

  function toggle(): void {
    haptics.light();
    // `hasSound` keeps the value of its render through the whole function, so each `!hasSound` is
    // the new choice, and true in the last line means that the sound was just turned off.
    setSound(!hasSound);
    void appPrefs.shareMusic.set(!hasSound);
    onSound(!hasSound);
    track(hasSound ? 'AIDAUuser_vmute' : 'AIDAUuser_vloud');
  }

  return (
    <>
      <VideoView player={player} fit="contain" />
      <button className={styles.sound} aria-label={texts.sound} aria-pressed={hasSound} onClick={toggle}>
        <img src={`/assets/images/ic_music_${hasSound ? 'on' : 'off'}.png`} width={30} alt="" />
      </button>
    </>
  );
}
