import { lettered } from '../../base/letters.ts';

interface Style {
  fill?: string;
  weight?: number;
  /** Between the letters. */
  spacing?: number;
  anchor?: 'start' | 'middle';
}

/** One line of text for a drawing. */
export function line(text: string, x: number, y: number, tall: number, style: Style = {}): string {
  const { fill = '#fff', weight = 400, spacing = 0, anchor = 'middle' } = style;
  const { path, width } = lettered(text, tall, { weight, spacing });
  return `<path transform="translate(${anchor === 'middle' ? x - width / 2 : x} ${y})" fill="${fill}" d="${path}"/>`;
}
