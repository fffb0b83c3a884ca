/** A row of a sheet has a cell for each photo. */
export interface Row {
  name: string;
  /** So many cells of a row that needs no photos. */
  cells?: number;
  /** Gives what the cell shows. Its file begins with `target`, which has no ending yet. */
  make(photo: string, target: string, column: number): Promise<string>;
}

export type Families = Record<string, Row[]>;
