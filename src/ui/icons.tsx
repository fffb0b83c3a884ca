import type { ReactNode } from 'react';

interface IconProps {
  /** Its side in pixels; 24 when nothing else is said. */
  size?: number;
  className?: string | undefined;
}

/** One grid of 24 units for all: lines of 1.8 with round ends, in the colour of the text around them. */
function icon(content: ReactNode, strokeWidth = 1.8) {
  return ({ size = 24, className }: IconProps) => (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      className={className}
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden
    >
      {content}
    </svg>
  );
}

export const ArrowForwardIcon = icon(<path d="M4 12h15.4M13 5.3l6.7 6.7-6.7 6.7" />);

export const BrokenPictureIcon = icon(
  <>
    <path d="M3.2 12.5V7a3.2 3.2 0 0 1 3.2-3.2h11.2A3.2 3.2 0 0 1 20.8 7v6.5l-4.3-3.3-4.5 4-4.3-3.7Z" />
    <path d="M3.2 16.8v.2a3.2 3.2 0 0 0 3.2 3.2h11.2a3.2 3.2 0 0 0 3.2-3.2v.5" />
  </>,
);

export const CheckIcon = icon(<path d="M4.5 12.8l5 5L19.7 6.8" />, 2);

export const CloseIcon = icon(<path d="M5.5 5.5l13 13M18.5 5.5l-13 13" />, 2);

export const DebugIcon = icon(
  <>
    <path d="M7.5 11.2A3.2 3.2 0 0 1 10.7 8h2.6a3.2 3.2 0 0 1 3.2 3.2v4.6a4.5 4.5 0 0 1-9 0ZM12 13v7.3" />
    <path d="M9 7.8V7a3 3 0 0 1 6 0v.8M8 3l1.6 1.7M16 3l-1.6 1.7M7.3 14H3.5M20.5 14h-3.8M7.5 10.5 4.3 8.3M16.5 10.5l3.2-2.2M8 17.8l-3.5 2.4M16 17.8l3.5 2.4" />
  </>,
);

export const DownloadIcon = icon(
  <path d="M12 3.5v11.3M7.2 10.2l4.8 4.8 4.8-4.8M3.8 16v1.7a2.8 2.8 0 0 0 2.8 2.8h10.8a2.8 2.8 0 0 0 2.8-2.8V16" />,
);

export const ErrorIcon = icon(
  <>
    <circle cx="12" cy="12" r="8.7" />
    <path d="M12 7.6v5M12 16.3v.01" strokeWidth={2.1} />
  </>,
);

/** Corners that grow: fills the screen. */
export const ExpandIcon = icon(<path d="M14 4h6v6M20 4l-6.5 6.5M10 20H4v-6M4 20l6.5-6.5" />, 2.4);

export const HeartIcon = icon(
  <path d="M12 20.3C5.7 15.9 3 12.7 3 9.1a4.9 4.9 0 0 1 9-2.7 4.9 4.9 0 0 1 9 2.7c0 3.6-2.7 6.8-9 11.2Z" />,
  2,
);

export const PlayIcon = icon(
  <path
    d="M6.5 5.2v13.6a1.9 1.9 0 0 0 2.9 1.6l10.8-6.8a1.9 1.9 0 0 0 0-3.2L9.4 3.6a1.9 1.9 0 0 0-2.9 1.6Z"
    fill="currentColor"
    stroke="none"
  />,
);

export const PlusIcon = icon(<path d="M12 4v16M4 12h16" />, 2);

/** A filled disc whose cross shows what lies below. */
export const RemoveIcon = icon(
  <path
    d="M12 2a10 10 0 1 0 0 20 10 10 0 0 0 0-20Zm4.2 12.8a1 1 0 0 1-1.4 1.4L12 13.4l-2.8 2.8a1 1 0 0 1-1.4-1.4l2.8-2.8-2.8-2.8a1 1 0 0 1 1.4-1.4l2.8 2.8 2.8-2.8a1 1 0 0 1 1.4 1.4L13.4 12Z"
    fill="currentColor"
    stroke="none"
  />,
);

export const SouthWestIcon = icon(<path d="M18.5 5.5 6 18M6 8.7V18h9.3" />);

/** Two arrows in a circle: the other side, or once more. */
export const TurnIcon = icon(
  <path d="M4 11a8.2 8.2 0 0 1 14.4-4.2L20.5 9M20.5 4.2V9h-4.8M20 13a8.2 8.2 0 0 1-14.4 4.2L3.5 15M3.5 19.8V15h4.8" />,
);
