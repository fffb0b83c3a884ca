/*
 * Starts a small app of three pages that exercises the navigator in a browser. The first page
 * pushes the other two and opens dialogs, the second answers its opener with a string, and the
 * third refuses to be left and counts the attempts. They meet in `appRouter`, which is sent to the
 * opening page, then tied to the browser's history, and at last drawn by `NavigatorView`, with the
 * toasts in a layer beside it.
 */
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import { signal, useValue } from '../src/common/signals';
import { followInBrowserHistory } from '../src/navigation/browser-history';
import { NavigatorView, useMayLeave, usePageState } from '../src/navigation/NavigatorView';
import { page } from '../src/navigation/page-table';
import { type Page, route } from '../src/navigation/route';
import { appRouter } from '../src/navigation/routes';
import { showAppDialog, showLoadingDialog } from '../src/ui/dialogs';
import '../src/ui/theme.css';
import { showToast, ToastLayer } from '../src/ui/toasts';

// Pages that open each other, keep what they hold, or refuse to leave.

const first = route('/first');
/**
 * The second type argument is the type of the answer: `close` takes it in `Second`, and the `push`
 * awaited in `First` gives it back.
 */
const second = route<Record<never, never>, string>('/second');
const stubborn = route('/stubborn');

const column = { display: 'grid', gap: 16, alignContent: 'start', height: '100%', overflow: 'auto', padding: 24 };

/**
 * Adds a tick every 100 ms, about ten a second, from its creation until `dispose` clears the
 * interval. The count lives in a signal, outside of React.
 */
class Ticker {
  readonly ticks = signal(0);
  readonly #timer = setInterval(() => this.ticks.value++, 100);
  dispose = () => clearInterval(this.#timer);
}

/**
 * 'Ask again' calls this function without closing the dialog it sits in, so 'Sure?' is followed by
 * 'Sure? Really?'. Each dialog has a promise of its own, and so a toast of its own.
 */
function ask(question: string): void {
  void showAppDialog((close) => (
    <div style={{ display: 'grid', gap: 16, padding: 24, background: '#222' }}>
      <h2>{question}</h2>
      <button onClick={() => ask(`${question} Really?`)}>Ask again</button>
      <button onClick={() => close(true)}>Yes</button>
    </div>
  )).then((answer) => showToast(`Answer: ${answer}`));
}

function First() {
  const ticker = usePageState(() => new Ticker());
  const ticks = useValue(ticker.ticks);
  const [result, setResult] = useState('none');
  return (
    <main style={column} data-testid="first">
      <h1>First</h1>
      <input aria-label="Text" />
      <output aria-label="Ticks">{ticks}</output>
      <output aria-label="Result">{result}</output>
      <div style={{ height: 1500 }} />
      <button onClick={async () => setResult(String(await appRouter.push(second)))}>Open second</button>
      <button onClick={() => void appRouter.push(stubborn)}>Open stubborn</button>
      <button onClick={() => ask('Sure?')}>Ask</button>
      <button onClick={() => void showLoadingDialog({ message: 'Working' })}>Work</button>
    </main>
  );
}

const Second: Page<typeof second> = ({ close }) => (
  <main style={column}>
    <h1>Second</h1>
    <button onClick={() => close('an answer')}>Give answer</button>
  </main>
);

function Stubborn() {
  const [refused, setRefused] = useState(0);
  // Returning false is the refusal. The updater form counts correctly even if the callback comes
  // from an earlier render.
  useMayLeave(() => {
    setRefused((times) => times + 1);
    return false;
  });
  return (
    <main style={column}>
      <h1>Stubborn</h1>
      <output aria-label="Refused">{refused}</output>
    </main>
  );
}

// Comes before the history is followed and before the first render, so both begin with a page
// already chosen.
appRouter.go(first);
followInBrowserHistory(appRouter);
createRoot(document.getElementById('root') as HTMLElement).render(
  <>
    <NavigatorView
      navigator={appRouter}
      pages={new Map([page(first, First), page(second, Second), page(stubborn, Stubborn)])}
      failedPage="This page failed."
    />
    <ToastLayer />
  </>,
);
