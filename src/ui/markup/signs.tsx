import { type ComponentType, type ReactNode, useState } from 'react';
import { SouthWestIcon } from '../icons';
import { useSourceAddress } from '../source-address';
import { type Attributes, read, readColor, readList, readNumber, readWord } from './attributes';
import { alignmentOf } from './boxes';
import styles from './signs.module.css';

interface SignProps {
  attributes: Attributes;
  /** What the tag encloses: only a picture has words beside it. */
  children?: ReactNode;
}

function Gap({ attributes }: SignProps) {
  return <span className={styles.gap} style={{ width: read(attributes, ['gap'], readNumber) }} />;
}

const icons = { south_west: SouthWestIcon };

function Icon({ attributes }: SignProps) {
  const Drawing = read(attributes, ['icon'], readWord(icons));
  const [color, width] = [read(attributes, ['color'], readColor), read(attributes, ['size'], readNumber)];
  return (
    Drawing && (
      <span className={styles.icon} style={{ color, width }}>
        <Drawing />
      </span>
    )
  );
}

const fits = {
  fill: 'fill',
  contain: 'contain',
  cover: 'cover',
  fitWidth: 'cover',
  fitHeight: 'cover',
  none: 'none',
  scaleDown: 'scale-down',
} as const;

const positions = {
  topLeft: 'left top',
  topCenter: 'top',
  topRight: 'right top',
  centerLeft: 'left',
  center: 'center',
  centerRight: 'right',
  bottomLeft: 'left bottom',
  bottomCenter: 'bottom',
  bottomRight: 'right bottom',
};

function Picture({ attributes, children }: SignProps) {
  const source = attributes.get('src');
  return (
    <>
      {source && <LoadedPicture key={source} source={source} attributes={attributes} />}
      {children}
    </>
  );
}

/** One that can't be loaded leaves no hole in the text. */
function LoadedPicture({ source, attributes }: SignProps & { source: string }) {
  const [failed, setFailed] = useState(false);
  const address = useSourceAddress(source, () => setFailed(true));
  if (failed || !address) return null;
  const [first, second = first] = readList(attributes, 'size', readNumber);
  const width = read(attributes, ['width'], readNumber);
  const height = read(attributes, ['height'], readNumber);
  const size = width === undefined && height === undefined ? { width: first, height: second } : { width, height };
  const tint = read(attributes, ['color'], readColor);
  return (
    <span
      className={styles.picture}
      data-tinted={tint && true}
      style={{
        verticalAlign: alignmentOf(attributes),
        backgroundColor: tint,
        maskImage: tint && `url(${JSON.stringify(address)})`,
      }}
    >
      <img
        src={address}
        alt=""
        style={{
          ...size,
          objectFit: read(attributes, ['fit'], readWord(fits)),
          objectPosition: read(attributes, ['align'], readWord(positions)),
        }}
        onError={() => setFailed(true)}
      />
    </span>
  );
}

/** The tags that put something into the line that is no text. */
export const signs = new Map<string, ComponentType<SignProps>>([
  ['gap', Gap],
  ['icon', Icon],
  ['img', Picture],
  ['image', Picture],
]);
