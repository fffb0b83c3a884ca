interface Style {
  fill?: string;
  font?: 'serif' | 'sans-serif';
  weight?: number;
  anchor?: 'start' | 'middle';
  more?: string;
}

/** One line of text for a drawing. */
export const line = (text: string, x: number, y: number, tall: number, style: Style = {}): string => {
  const { fill = '#fff', font = 'sans-serif', weight = 400, anchor = 'middle', more = '' } = style;
  return `<text x="${x}" y="${y}" text-anchor="${anchor}" font-family="${font}" font-weight="${weight}" font-size="${tall}" fill="${fill}" ${more}>${text}</text>`;
};
