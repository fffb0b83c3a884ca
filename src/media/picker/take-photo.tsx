import { useEffect, useRef, useState } from 'react';
import { appLogWarning } from '../../common/logger';
import { useTexts } from '../../l10n/texts';
import { hasSeveralCameras, isRefusal, type Lens, startCamera, takeFrame } from '../../platform/camera';
import { haptics } from '../../platform/haptics';
import { systemPicker } from '../../platform/system-picker';
import { RoundIconButton } from '../../ui/buttons';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import { CheckIcon, CloseIcon, TurnIcon } from '../../ui/icons';
import { LoadingStars } from '../../ui/LoadingStars';
import { openAppSettings, showCameraPermissionDialog } from '../../ui/tips';
import styles from './take-photo.module.css';

type Outcome = { photo: File } | { error: unknown };

/** Lets the user take a photo. Gives nothing when the user doesn't, or doesn't let the app use the camera. */
export async function takePhoto(lens: Lens): Promise<File | undefined> {
  const outcome = await showPopupRoute<Outcome>((close) => <CameraView firstLens={lens} close={close} />, {
    barrierColor: '#000000',
  });
  if (!outcome) return undefined;
  if ('photo' in outcome) return outcome.photo;
  appLogWarning('The camera did not start', outcome.error);
  // Without a camera that a page can use, there may still be the phone's own app for it.
  if (!isRefusal(outcome.error)) return systemPicker.takePhoto(lens);
  if (await showCameraPermissionDialog()) await openAppSettings();
  return undefined;
}

function CameraView({ firstLens, close }: { firstLens: Lens; close: Close<Outcome> }) {
  const texts = useTexts();
  const video = useRef<HTMLVideoElement>(null);
  const [lens, setLens] = useState(firstLens);
  const [canTurn, setCanTurn] = useState(false);
  const [isReady, setIsReady] = useState(false);
  const [shot, setShot] = useState<{ photo: File; url: string }>();

  useEffect(() => {
    let stream: MediaStream | undefined;
    let isGone = false;
    const stop = () => {
      for (const track of stream?.getTracks() ?? []) track.stop();
    };
    startCamera(lens).then(
      (started) => {
        stream = started;
        if (isGone || !video.current) return stop();
        video.current.srcObject = started;
        void hasSeveralCameras().then(setCanTurn);
      },
      (error) => isGone || close({ error }),
    );
    return () => {
      isGone = true;
      stop();
    };
  }, [lens, close]);

  useEffect(() => () => URL.revokeObjectURL(shot?.url ?? ''), [shot]);

  async function shoot(): Promise<void> {
    if (!video.current) return;
    haptics.light();
    const photo = await takeFrame(video.current);
    setShot({ photo, url: URL.createObjectURL(photo) });
  }

  return (
    <div className={styles.camera}>
      <RoundIconButton className={styles.close} icon={<CloseIcon />} name={texts.cancel} size={40} onTap={close} />
      <div className={styles.view}>
        <video
          ref={video}
          autoPlay
          muted
          playsInline
          data-mirrored={lens === 'front' || undefined}
          onPlaying={() => setIsReady(true)}
        />
        {!isReady && <LoadingStars />}
        {shot && <img src={shot.url} alt="" />}
      </div>
      <div className={styles.buttons}>
        {shot ? (
          <>
            <RoundIconButton icon={<TurnIcon />} name={texts.tryAgain} size={52} onTap={() => setShot(undefined)} />
            <RoundIconButton
              className={styles.use}
              icon={<CheckIcon size={32} />}
              name={texts.done}
              size={72}
              onTap={() => close({ photo: shot.photo })}
            />
          </>
        ) : (
          <>
            {canTurn && (
              <RoundIconButton
                icon={<TurnIcon />}
                name={texts.camera}
                size={52}
                onTap={() => {
                  setIsReady(false);
                  setLens(lens === 'back' ? 'front' : 'back');
                }}
              />
            )}
            <button className={styles.shutter} aria-label={texts.camera} disabled={!isReady} onClick={shoot} />
          </>
        )}
      </div>
    </div>
  );
}
