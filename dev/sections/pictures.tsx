/*
 * Shows pictures in their different states, loaded, loading and failed, and then shimmers, strips,
 * slots and decorated surfaces. Before the component can be used, the module prepares two things
 * with top-level awaits: a copy of the sample picture among the private files, and an order to the
 * backend to hold one request back. The pictures drawn later rely on both.
 */
import { useState } from 'react';
import { useTexts } from '../../src/l10n/texts';
import { files } from '../../src/platform/files';
import { AppImage } from '../../src/ui/AppImage';
import { PlaceholderShimmer } from '../../src/ui/PlaceholderShimmer';
import { PhotoSlots, PictureStrip } from '../../src/ui/photo-strips';
import surfaces from '../../src/ui/surfaces.module.css';
import { State } from '../State';
import { samplePhoto } from '../samples';

/**
 * The width of the window is part of the name, so windows of different widths write different
 * files; at 390 it is `/cache/trial-390.svg`.
 */
const path = `/cache/trial-${innerWidth}.svg`;
// The module waits until the file is written, so the first render already finds it. If the fetch
// or the write rejects, the import fails and the section can't be shown.
await files.write(path, await (await fetch(samplePhoto)).blob());

// The backend keeps this one waiting, so that it can be seen while it loads.
const slow = '/config/v4';
/**
 * Carries `times: 1` and is sent when the module is evaluated, which happens once per page load.
 * Coming back to the section later doesn't send it again.
 */
const answer = { method: 'GET', path: slow, times: 1, delay: 600_000, drop: true };
// Awaited so that the order is in place before an `AppImage` asks for the path; otherwise the
// picture's request could arrive first.
await fetch('/__control/answers', { method: 'POST', body: JSON.stringify(answer) });
/**
 * A blur hash packs a blurred picture into a short text, which gives the waiting image something
 * to draw before its file arrives.
 */
const hash = 'LGF5]+Yk^6#M@-5c,1J5@[or[Q6.';

export default function Pictures() {
  const texts = useTexts();
  // Counts from 0, so the strip opens with the second of its three items selected.
  const [chosen, choose] = useState(1);
  // The private copy and the web original. A slot removes its photo by comparing sources, so the
  // two must differ, or both would go at once. Two removals leave an empty list, which shows the
  // slots with none picked.
  const [photos, setPhotos] = useState([path, samplePhoto]);
  // The query makes three different sources of one file, ending in `?0`, `?1` and `?2`, so the
  // items can be told apart by source.
  const items = [texts.realistic, texts.anime2d, texts.aiBackground].map((title, index) => ({
    source: `${samplePhoto}?${index}`,
    title,
  }));
  return (
    <>
      <State name="AppImage: web, private file, file of the app, loading, with a blur hash, failed, failed and tiny">
        <div style={{ display: 'grid', gridTemplateColumns: 'repeat(4, 1fr)', gridAutoRows: 110, gap: 8 }}>
          <AppImage source={samplePhoto} />
          <AppImage source={path} style={{ borderRadius: 20 }} />
          <AppImage source="assets/images/ic_flash_logo.webp" fit="contain" />
          <PlaceholderShimmer />
          <AppImage source={location.origin + slow} blurHash={hash} style={{ borderRadius: 10 }} />
          <AppImage source="/cache/absent.png" style={{ background: 'var(--panel)' }} />
          <AppImage source="/cache/absent.png" style={{ width: 14, background: 'var(--panel)' }} />
          <AppImage
            source="/cache/absent.png"
            failed={(retry) => <button onClick={retry}>{texts.tapToReload}</button>}
          />
        </div>
      </State>
      <State name="PlaceholderShimmer through shapes">
        <PlaceholderShimmer>
          <div style={{ display: 'grid', gap: 8 }}>
            {['60%', '100%', '80%'].map((width) => (
              <div key={width} style={{ width, height: 16, borderRadius: 8, background: '#ffffff' }} />
            ))}
          </div>
        </PlaceholderShimmer>
      </State>
      <State name="PlaceholderShimmer through the app's name, for a large cover">
        <PlaceholderShimmer>
          <img src="/assets/images/brand_logo_large.png" width="50%" alt="" style={{ margin: 'auto' }} />
        </PlaceholderShimmer>
      </State>
      <State name="PictureStrip">
        <PictureStrip items={items} selected={chosen} onSelect={choose} />
      </State>
      <State name="PhotoSlots: two, one or none picked">
        <PhotoSlots
          title={texts.uploadTwoHalfBodyPhotos}
          placeholder="assets/images/holder_half_body.png"
          photos={photos.map((source) => ({ source, remove: () => setPhotos(photos.filter((one) => one !== source)) }))}
        />
      </State>
      <State name="Surfaces: bubbles, inner glow, round window, drawn box">
        <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 24, padding: 12 }}>
          {(['up', 'right', 'down', 'left'] as const).map((side) => (
            <div key={side} className={surfaces.bubble} data-tip={side} style={{ padding: 16 }}>
              {texts.resultVariesEveryTime}
            </div>
          ))}
          <div className={surfaces.innerGlow} style={{ height: 100, borderRadius: 16, background: 'var(--panel)' }} />
          <div style={{ position: 'relative', height: 160 }}>
            <AppImage source={samplePhoto} />
            <div className={surfaces.roundWindow} style={{ position: 'absolute', inset: 0 }} />
          </div>
          <div className={surfaces.drawnBox} style={{ height: 110 }} />
        </div>
      </State>
    </>
  );
}
