/*
 * Turns a name, either a template's id or an address, into the recipe that makes its pictures. The
 * table holds loaders instead of recipes, so the module of a look is imported when `findRecipe`
 * first runs its row, and not at the start. The tests further down sort the same names by pattern
 * or by list without loading anything, and they don't consult the table. So a new id needs a row,
 * and also a glance at whether those patterns should match it.
 */
import type { Recipe } from './recipe.ts';

/**
 * Both come out of one module. A second `import()` of the same path gives the module already
 * loaded, so calling a loader for each picture costs next to nothing.
 */
const enhance = async () => (await import('./looks/enhance.ts')).enhance;
const enlarge = async () => (await import('./looks/enhance.ts')).enlarge;

/**
 * These give the whole module, because several ids take different recipes from it; the row picks
 * the one it needs.
 */
const openAir = () => import('./looks/open-air.ts');
const worlds = () => import('./looks/worlds.ts');
const lamplight = () => import('./looks/lamplight.ts');
const anywhere = () => import('./looks/anywhere.ts');
const film = () => import('./looks/film.ts');

/**
 * Loaders with a name of their own serve more than one row: `dressUp` stands for 30005 and also
 * for 31201 to 31208.
 */
const dressUp = async () => (await import('./tools/dress-up.ts')).dressUp;
const chatEdit = async () => (await import('./edits/chat-edit.ts')).chatEdit;
const paintedArea = async () => (await import('./edits/painted-area.ts')).paintedArea;
/** The looks of a tool have ids in a row. */
const looks = (firstId: number, count: number, recipe: () => Promise<Recipe>) =>
  Object.fromEntries(Array.from({ length: count }, (_, place) => [firstId + place, recipe]));

/** What makes the pictures of a template, or of an address that knows no templates. */
const recipes: Record<string, () => Promise<Recipe>> = {
  '/highres': enlarge,
  '/highres/photo': enhance,
  // Keys written as numbers become strings in an object, so `findRecipe('101')` finds this row.
  101: async () => (await openAir()).goldenHour,
  102: async () => (await worlds()).neonRain,
  103: async () => (await import('./looks/paper-cut.ts')).paperCut,
  104: async () => (await openAir()).aboveTheClouds,
  105: async () => (await film()).filmNoir,
  106: async () => (await import('./looks/stained-glass.ts')).stainedGlass,
  107: async () => (await openAir()).moonlitLake,
  108: async () => (await openAir()).petalSeason,
  109: async () => (await openAir()).northernLights,
  110: async () => (await import('./looks/double-exposure.ts')).doubleExposure,
  111: async () => (await import('./looks/woodblock.ts')).woodblock,
  112: async () => (await worlds()).retroWave,
  113: async () => (await import('./looks/old-master.ts')).oldMaster,
  114: async () => (await import('./looks/pixel-quest.ts')).pixelQuest,
  115: async () => (await import('./looks/moonwalker.ts')).moonwalker,
  116: async () => (await openAir()).duneSea,
  117: async () => (await import('./looks/deep-blue.ts')).deepBlue,
  118: async () => (await import('./looks/pop-dots.ts')).popDots,
  119: async () => (await import('./looks/watercolor.ts')).watercolor,
  120: async () => (await lamplight()).studioLight,
  121: async () => (await film()).summerOf77,
  122: async () => (await import('./looks/charcoal.ts')).charcoal,
  123: async () => (await import('./looks/toy-world.ts')).toyWorld,
  124: async () => (await import('./looks/comic-hero.ts')).comicHero,
  125: async () => (await openAir()).wildflower,
  126: async () => (await lamplight()).candlelight,
  127: async () => (await lamplight()).bestFriends,
  128: async () => (await import('./looks/campfire.ts')).campfire,
  129: async () => (await import('./looks/together.ts')).together,
  130: async () => (await import('./looks/little-me.ts')).littleMe,
  131: async () => (await import('./looks/birthday.ts')).birthday,
  132: async () => (await anywhere()).anywhere,
  133: async () => (await anywhere()).snowDay,
  135: async () => (await import('./looks/crystal-ball.ts')).crystalBall,
  // 755 lies outside the pattern of `isLook`, so `needsPeople` is false for it too, unlike for the
  // rows from 101 on.
  755: async () => (await import('./looks/restore.ts')).restore,
  30003: enhance,
  30004: async () => (await import('./edits/removal.ts')).removal,
  30005: dressUp,
  30006: async () => (await import('./edits/background.ts')).background,
  30009: chatEdit,
  60018: chatEdit,
  ...looks(31001, 8, async () => (await import('./tools/hair.ts')).hair),
  ...looks(31101, 6, async () => (await import('./tools/muscle.ts')).muscle),
  ...looks(31201, 8, dressUp),
  ...looks(31301, 6, async () => (await import('./tools/makeup.ts')).makeup),
  401: paintedArea,
  402: paintedArea,
  403: paintedArea,
  // Counts as a look in spite of its number: `isLook` names it beside the hundreds, and
  // `drawnAnew` lists it.
  40000: async () => (await import('./lab/lab.ts')).lab,
  '/ai-photo': async () => (await import('./portraits/portrait.ts')).portraitBy(findRecipe),
  '/image/expressions': async () => (await import('./tools/expression.ts')).expression,
  '/image/inpaint': async () => (await import('./edits/inpaint.ts')).inpaint,
  '/image/body-contour': async () => (await import('./tools/body-contour.ts')).bodyContour,
};

/**
 * Also handed to `portraitBy` in the table above, which works because that row runs only when it
 * is asked for.
 */
export async function findRecipe(name: string): Promise<Recipe> {
  // Without a row nothing is called and `recipe` stays undefined. An import that fails rejects
  // here with its own error, not with the one below.
  const recipe = await recipes[name]?.();
  // A plain `Error`, not a `Refusal`: a missing recipe is no reason that a user could do something
  // about.
  if (!recipe) throw new Error(`Nobody has made "${name}" yet.`);
  return recipe;
}

/** Looks make several pictures of a photo and its people. */
export const isLook = (name: string): boolean => /^(1\d\d|40000)$/.test(name);

/** Other clothes, in a cloth or a colour. */
export const isDressing = (name: string): boolean => /^(30005|312\d\d)$/.test(name);

/** Whether a picture begins with who is in its photo. */
export const needsPeople = (name: string): boolean =>
  isLook(name) || isDressing(name) || /^(31[01]\d\d|\/image\/body-contour)$/.test(name);

/** Looks made of lines, dots and strokes. Enlarging would only blur them: a large copy is drawn anew. */
const drawnAnew = ['103', '106', '111', '113', '114', '118', '119', '122', '123', '124', '40000'];
/**
 * Compares whole names, so '106' is drawn anew and '101' is not. The list is kept by hand: a look
 * missing from it is taken for one that can be enlarged.
 */
export const isDrawnAnew = (name: string): boolean => drawnAnew.includes(name);
