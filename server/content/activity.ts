/** What the page says and starts to which a card of home leads. */
export const activity = {
  title: 'Chase the light',
  sub_title: 'One photo, three skies',
  skies: [
    { id: 101, name: 'Golden Hour', picture: 'golden-hour-wide' },
    { id: 109, name: 'Northern Lights', picture: 'northern-lights-wide' },
    { id: 116, name: 'Dune Sea', picture: 'dune-sea-wide' },
  ],
};
