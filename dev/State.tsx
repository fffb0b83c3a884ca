import { type ReactNode, useEffect, useState } from 'react';
import { describeValue } from '../src/common/describe';
import styles from './views.module.css';

/** One state of a view, with its name above it. */
export function State({ name, children }: { name: string; children: ReactNode }) {
  return (
    <div className={styles.state}>
      <small>{name}</small>
      {children}
    </div>
  );
}

/** Buttons that open what lies above a page, and what came back. The address opens one by itself: `&open=NAME`. */
export function Openers({ open }: { open: Record<string, () => unknown> }) {
  const [result, setResult] = useState('');
  const run = async (name: string) => setResult(`${name}: ${describeValue(await open[name]?.())}`);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page has come
  useEffect(() => {
    const name = new URLSearchParams(location.search).get('open');
    if (name && name in open) void run(name);
  }, []);

  return (
    <div className={styles.openers}>
      {Object.keys(open).map((name) => (
        <button key={name} onClick={() => void run(name)}>
          {name}
        </button>
      ))}
      <output>{result}</output>
    </div>
  );
}
