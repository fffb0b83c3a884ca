import type { Recipe } from './recipe.ts';

const enhance = async () => (await import('./looks/enhance.ts')).enhance;
const enlarge = async () => (await import('./looks/enhance.ts')).enlarge;

/** What makes the pictures of a template, or of an address that knows no templates. */
const recipes: Record<string, () => Promise<Recipe>> = {
  '/highres': enlarge,
  '/highres/photo': enhance,
  30003: enhance,
};

/** For looks and tools that nobody has made yet: the photo comes back. Goes when the last of them is there. */
const unfinished: Recipe = ({ photo }) => photo.at(2048);

export const findRecipe = async (name: string): Promise<Recipe> => (await recipes[name]?.()) ?? unfinished;
