import { useRef } from 'react';
import { useTexts } from '../../l10n/texts';
import { useMayLeave } from '../../navigation/NavigatorView';
import { showIconToast } from '../../ui/toasts';

export function HomePage() {
  const texts = useTexts();
  const lastBack = useRef(-Infinity);
  useMayLeave(() => {
    const again = performance.now() - lastBack.current <= 3000;
    lastBack.current = performance.now();
    if (!again) showIconToast(texts.pressAgainToExit);
    return again;
  });
  return (
    <main style={{ display: 'grid', height: '100%', placeItems: 'center' }}>
      <h1>Coming soon</h1>
    </main>
  );
}
