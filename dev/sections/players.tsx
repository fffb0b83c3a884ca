/*
 * Shows two video players in their modes: one that starts by itself, waits for a tap or misses its
 * clip, and one that loops, plays once or is broken. The module sets up the app's directories
 * before the component can render. The clip that plays once reports its end, and the count of
 * these reports appears in the heading.
 */
import { useState } from 'react';
import { initAppDirectories } from '../../src/data/directories';
import { PreviewPlayer } from '../../src/media/players/PreviewPlayer';
import { VideoCoverPreview } from '../../src/media/players/VideoCoverPreview';
import { AppImage } from '../../src/ui/AppImage';
import { State } from '../State';
import { sampleClip, sampleStill } from '../samples';

// Runs once, as the module loads; if it rejects, the import fails and no player is mounted.
await initAppDirectories();
const cards = { display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gridAutoRows: 180, gap: 8 };
/**
 * Without the hidden overflow the video would stick out square over the rounded corners.
 */
const corners = { borderRadius: 12, overflow: 'hidden' };

export default function Players() {
  // Counting an end renders the section again, but the sources stay the same strings.
  const [count, setCount] = useState(0);
  return (
    <>
      <State name="PreviewPlayer: by itself, after a tap, its clip missing">
        <div style={cards}>
          <div style={corners}>
            <PreviewPlayer source={sampleClip(0)} placeholder={<AppImage source={sampleStill(0)} />} />
          </div>
          <div style={corners}>
            <PreviewPlayer autoPlay={false} source={sampleClip(1)} placeholder={<AppImage source={sampleStill(1)} />} />
          </div>
          <div style={corners}>
            <PreviewPlayer
              source={`${location.origin}/media/absent.mp4`}
              placeholder={<AppImage source={sampleStill(2)} />}
            />
          </div>
        </div>
      </State>
      <State name={`VideoCoverPreview: loops, plays once (ended ${count} times), is broken`}>
        <div style={cards}>
          <VideoCoverPreview source={sampleClip(3)} />
          <VideoCoverPreview
            source={sampleClip(4)}
            loops={false}
            fit="contain"
            onCompleted={() => setCount(count + 1)}
          />
          <VideoCoverPreview source="assets/absent.mp4" />
        </div>
      </State>
    </>
  );
}
