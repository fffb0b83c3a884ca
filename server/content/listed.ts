/** A template as the app gets it, with what the search needs to find it. */
export interface Listed {
  template: { model_id: number; model_name: string } & Record<string, unknown>;
  words: string[];
  heat: number;
}
