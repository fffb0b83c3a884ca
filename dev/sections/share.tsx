import { useState } from 'react';
import { useValue } from '../../src/common/signals';
import type { DrawModel } from '../../src/data/draw-model';
import { trialResults } from '../../src/features/photo/panels/trial-results';
import { openSharePage } from '../../src/features/photo/share';

const photo = 'assets/images/history_sample36.jpg';

/** The page on which pictures are shared: a usual one, and one that is drawn from a face. */
export default function Share() {
  return [{}, { modelType: 6 }].map((template, kind) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: there are only these two
    <Opener key={kind} name={['a usual picture', 'one from a face'][kind] ?? ''} template={template} />
  ));
}

function Opener({ name, template }: { name: string; template: Partial<DrawModel> }) {
  const [page] = useState(() => trialResults(template, photo));
  const isThere = useValue(page.results.isFinished);
  return (
    <p>
      <button disabled={!isThere} onClick={() => void openSharePage(page)}>
        {name}
      </button>
    </p>
  );
}
