/*
 * Fills a virtual list with 250 rows of two video cards, to try pooled previews under fast
 * scrolling. `VList` keeps just the rows near the visible part mounted, so cards come and go as it
 * moves.
 */
import { VList } from 'virtua';
import { initAppDirectories } from '../../src/data/directories';
import { PooledVideoPreview } from '../../src/media/players/PooledVideoPreview';
import { AppImage } from '../../src/ui/AppImage';
import { State } from '../State';
import { sampleClip, sampleStill } from '../samples';

await initAppDirectories();
/** Every card has a file of its own. */
const Card = ({ index }: { index: number }) => (
  <PooledVideoPreview source={`${sampleClip(index)}?${index}`} placeholder={<AppImage source={sampleStill(index)} />} />
);

/**
 * Row 0 holds cards 0 and 1, and row 249 holds 498 and 499. Cards 0 and 7 play the same clip, but
 * their addresses differ in the query.
 */
export default function Previews() {
  return (
    <State name="500 moving previews">
      <VList style={{ height: 'calc(100vh - 100px)' }} id="feed" bufferSize={800}>
        {Array.from({ length: 250 }, (_, row) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the rows are their numbers
          <div key={row} style={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 8, paddingBottom: 8 }}>
            {[2 * row, 2 * row + 1].map((index) => (
              <div key={index} style={{ aspectRatio: '2 / 3', borderRadius: 12, overflow: 'hidden' }}>
                <Card index={index} />
              </div>
            ))}
          </div>
        ))}
      </VList>
    </State>
  );
}
