import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { appLogError } from '../../common/logger';
import { useTexts } from '../../l10n/texts';
import { useEscape } from '../../navigation/NavigatorView';
import type { PageProps } from '../../navigation/route';
import type { WebChannels, webActivityRoute } from '../../navigation/routes';
import { addressOf, isOnWeb } from '../../platform/sources';
import { BackAppBar } from '../../ui/BackAppBar';
import { RoundIconButton } from '../../ui/buttons';
import { CloseIcon } from '../../ui/icons';
import { LoadFailView } from '../../ui/LoadFailView';
import { LottieView } from '../../ui/LottieView';
import styles from './WebPage.module.css';

const ownChannels: WebChannels = { VexaAI_OnBack: (_, close) => close() };

/** Without an origin of its own a page can't reach what the app has stored, and only so may other sites be shown at all. */
const confined = {
  sandbox: 'allow-scripts allow-forms allow-popups allow-popups-to-escape-sandbox',
  credentialless: true,
};

/** The app's own files come as text: without a network a frame gets nothing from the app's address. */
async function readAsset(uri: string): Promise<string> {
  const address = addressOf(uri);
  const answer = address === undefined ? undefined : await fetch(address);
  if (!answer?.ok) throw new Error(`The app has no page "${uri}".`);
  return answer.text();
}

/** Shows a page of the web, or one of the app's own. It may call the app by the names of its channels. */
export function WebPage({ query: { uri, title }, extra, close }: PageProps<typeof webActivityRoute>) {
  const texts = useTexts();
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoading, setLoading] = useState(true);
  const [source, setSource] = useState<object | undefined>(() => (isOnWeb(uri) ? { src: uri } : undefined));
  const [hasFailed, setFailed] = useState(false);
  useEscape(close);

  useEffect(() => {
    if (isOnWeb(uri)) return;
    readAsset(uri).then(
      (srcDoc) => setSource({ srcDoc }),
      (error) => {
        appLogError('A page can not be shown', error);
        setFailed(true);
      },
    );
  }, [uri]);

  const hear = useEffectEvent(({ source: sender, data }: MessageEvent) => {
    if (!frame.current || sender !== frame.current.contentWindow) return;
    const channels: WebChannels = { ...extra, ...ownChannels };
    if (Object.hasOwn(channels, data?.channel)) channels[data.channel]?.(String(data.message), close);
  });
  useEffect(() => {
    const listen = (event: MessageEvent) => hear(event);
    addEventListener('message', listen);
    return () => removeEventListener('message', listen);
  }, []);

  return (
    <main className={styles.page}>
      {title !== undefined && <BackAppBar title={title} backIcon={<CloseIcon />} />}
      <div className={styles.body}>
        {source && (
          <iframe ref={frame} title={title ?? uri} {...confined} {...source} onLoad={() => setLoading(false)} />
        )}
        {isLoading && (
          <div className={styles.cover}>
            {hasFailed ? (
              <LoadFailView message={texts.failedToLoad} />
            ) : (
              <LottieView src="/assets/lottie/loading_stars.json" className={styles.stars} />
            )}
          </div>
        )}
      </div>
      {title === undefined && (
        <RoundIconButton
          className={styles.close}
          size={35}
          name={texts.back}
          icon={<CloseIcon size={15} />}
          onTap={() => close()}
        />
      )}
    </main>
  );
}
