/*
 * Puts together the page of one finished work: the clip, its name and day, and the buttons for
 * sound, deleting, making another and saving. The work comes in with the route, and the page
 * follows its item signal and the catalog's content, so it renders again when either changes.
 * Whether there is sound is held here, passed down to the player and stored for this clip. Opening
 * the page marks the work as read.
 */
import { useEffect, useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { appPrefs } from '../../../data/settings';
import { shortDay } from '../../../l10n/day';
import { useTexts } from '../../../l10n/texts';
import type { PageProps } from '../../../navigation/route';
import type { videoResultRoute } from '../../../navigation/routes';
import { BackAppBar } from '../../../ui/BackAppBar';
import { RoundIconButton, SurfaceGradientButton } from '../../../ui/buttons';
import { homeCatalog } from '../../catalog';
import { deleteWorkWhenSure } from '../delete-work';
import { generateAgain } from '../generate-again';
import { modelIdOf } from '../services';
import { videoWorks } from '../video-works';
import { ResultView } from './ResultView';
import { SaveButton } from './SaveButton';
import styles from './VideoResultPage.module.css';

/** A finished clip: to watch, to keep, to make once more. */
export function VideoResultPage({
  extra: work,
  query: { 'only-preview': onlyPreview },
  close,
}: PageProps<typeof videoResultRoute>) {
  const texts = useTexts();
  const item = useValue(work.item);
  // Right after a start the templates may still be on their way.
  useValue(homeCatalog.content);
  // Stays undefined for a mere preview or an unknown template, and the button for another clip is
  // veiled then.
  const template = onlyPreview ? undefined : homeCatalog.templateById(modelIdOf(item));
  // The initializer runs once, so the page keeps the setting of the id that the item had at first.
  const [soundSetting] = useState(() => appPrefs.videoSound(item.id ?? ''));
  // React calls `get` by itself and without a receiver, so it must not need `this`.
  const [hasSound, setSound] = useState(soundSetting.get);
  useEffect(() => videoWorks.markRead(work), [work]);

  function toggleSound(): void {
    // The switch shows at once and the storing isn't waited for. Both lines read `hasSound` of the
    // same render, so they agree.
    setSound(!hasSound);
    void soundSetting.set(!hasSound);
  }

  async function remove(): Promise<void> {
    // The page closes only after the work was really deleted; a user who declines stays here.
    if (acceptTap() && (await deleteWorkWhenSure(work))) close();
  }

  // The handler for another clip tests the template before it calls `acceptTap`, so a tap without
  // a template isn't counted as an accepted one.
  return (
    <div className={styles.page}>
      <BackAppBar
        title={texts.creation}
        actions={
          <>
            {item.containsAudio && (
              <RoundIconButton
                size={38}
                name={texts.sound}
                icon={
                  <img
                    src={`/assets/images/ic_volume_${hasSound ? 'up' : 'off'}_bold.png`}
                    width={20}
                    height={20}
                    alt=""
                  />
                }
                onTap={toggleSound}
              />
            )}
            {!onlyPreview && (
              <RoundIconButton
                size={38}
                name={texts.deleteAction}
                icon={<img src="/assets/images/ic_delete.png" width={18} height={18} alt="" />}
                onTap={remove}
              />
            )}
          </>
        }
      />
      <ResultView work={work} hasSound={hasSound} />
      <section className={styles.facts}>
        <h2>{item.modelName}</h2>
        <p>
          <strong>{texts.aiVideo}</strong>
          <time>{shortDay(item.createdAt, texts)}</time>
        </p>
      </section>
      <footer className={styles.actions}>
        <SurfaceGradientButton
          label={texts.generateAgain}
          veiled={!template}
          onTap={() => template && acceptTap() && void generateAgain(item, template)}
        />
        <SaveButton work={work} />
      </footer>
    </div>
  );
}
