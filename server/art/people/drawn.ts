/** Colors of a head. */
export interface HeadColors {
  skin: string;
  hair: string;
  line: string;
  lips: string;
  flowers: string;
  teeth: string;
  /** The drawn edge of face, neck and ear. */
  outline: string;
}

/** Colors of an outfit, as SVG knows them. */
export interface Cloth {
  main: string;
  second: string;
  accent: string;
  skin: string;
  line: string;
}

/** Clothes are drawn in the head's own units. What lies behind the head comes apart. */
export interface Drawn {
  back?: string;
  front: string;
}
