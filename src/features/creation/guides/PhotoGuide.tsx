import { useState } from 'react';
import { useTexts } from '../../../l10n/texts';
import styles from './PhotoGuide.module.css';

interface PhotoGuideProps {
  people: 'one' | 'two';
  /** A photo as it should be, and what is good about it. */
  example: string;
  rules: readonly string[];
  heading: string;
  /** Photos that won't do, each with its fault. */
  mistakes: readonly (readonly [picture: string, fault: string])[];
  close: () => void;
}

/** Explains which photos make good clips, one thing after the other. A tap closes it once all has been said. */
export function PhotoGuide({ people, example, rules, heading, mistakes, close }: PhotoGuideProps) {
  const texts = useTexts();
  const [isSaid, setSaid] = useState(false);
  return (
    <main className={styles.page}>
      <div className={styles.content} data-people={people}>
        <header className={styles.title}>
          <h1>{texts.uploadPhotosLikeThis}</h1>
          <img src="/assets/images/ic_create_arrow.png" width={33} height={33} alt="" />
        </header>
        <section className={styles.example}>
          <img src={`/assets/images/${example}`} alt="" />
          <ul>
            {rules.map((rule) => (
              <li key={rule}>{rule}</li>
            ))}
          </ul>
        </section>
        <section className={styles.mistakes}>
          <h2>{heading}</h2>
          {mistakes.map(([picture, fault]) => (
            <figure key={picture}>
              <img src={`/assets/images/${picture}`} alt="" />
              <figcaption>{fault}</figcaption>
            </figure>
          ))}
        </section>
        <button className={styles.close} disabled={!isSaid} onClick={close} onAnimationEnd={() => setSaid(true)}>
          {texts.tapAnywhereToContinue}
        </button>
      </div>
    </main>
  );
}
