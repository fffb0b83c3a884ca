import { daysBetween, dayText } from '../../common/days';

/** What the app has offered by itself so far. Times are in milliseconds since the epoch. */
export interface Marks {
  /** Starts since the installation, this one included. */
  launches: number;
  /** The user has met the home page in an earlier run. */
  knowsHome: boolean;
  wereNotificationsOffered: boolean;
  cardsShownAt: number | undefined;
  /** As `dayText` writes it. */
  suggestionsDay: string | undefined;
  wishTipShownAt: number | undefined;
}

/** The Saturday with which a week begins. */
const weekOf = (time: Date): number =>
  new Date(time.getFullYear(), time.getMonth(), time.getDate() - ((time.getDay() + 1) % 7)).getTime();

const areCardsDue = ({ cardsShownAt }: Marks, now: Date): boolean =>
  cardsShownAt === undefined || weekOf(new Date(cardsShownAt)) !== weekOf(now);

/** What comes next at the start of the app, when nothing else has opened it. */
export function dueAtStart(marks: Marks, now: Date): 'notifications' | 'cards' | 'update' | undefined {
  if (!marks.knowsHome) return undefined;
  if (marks.launches > 3 && !marks.wereNotificationsOffered) return 'notifications';
  return areCardsDue(marks, now) ? 'cards' : 'update';
}

/** What a user is offered who comes back from pictures of their own; `repeats` is for whom no template seems right. */
export function dueOnReturn(
  marks: Marks,
  now: Date,
  { repeats, hasCards }: { repeats: boolean; hasCards: boolean },
): 'suggestions' | 'cards' | 'wish' | undefined {
  if (marks.launches > 1 && marks.suggestionsDay !== dayText(now)) return 'suggestions';
  if (hasCards && areCardsDue(marks, now)) return 'cards';
  const { wishTipShownAt } = marks;
  const isWishDue = wishTipShownAt === undefined || Math.abs(daysBetween(new Date(wishTipShownAt), now)) >= 7;
  return repeats && isWishDue ? 'wish' : undefined;
}

const numbersOf = (version: string): number[] =>
  version.split('.').map((part) => (/^\d+$/.test(part) ? Number(part) : Number.NaN));

/** "1.9" is older than "1.10", and "1.2" as old as "1.2.0". */
function isOlder(version: string, other: string): boolean {
  const [a, b] = [numbersOf(version), numbersOf(other)];
  const place = Array.from({ length: Math.max(a.length, b.length) }).findIndex((_, i) => (a[i] ?? 0) !== (b[i] ?? 0));
  return place >= 0 && (a[place] ?? 0) < (b[place] ?? 0);
}

interface VersionNotice {
  currentVersion: string;
  minVersion: string;
  imageUrl?: string | undefined;
}

/** How urgently there is a newer version: "3" at every start, the others once a day. */
export function updateMode(
  installed: string,
  { currentVersion, minVersion, imageUrl }: VersionNotice,
  lastToldAt: number,
  now: Date,
): '1' | '2' | '3' | undefined {
  if ([installed, currentVersion, minVersion].flatMap(numbersOf).includes(Number.NaN)) return undefined;
  if (!isOlder(installed, currentVersion)) return undefined;
  if (isOlder(installed, minVersion)) return '3';
  if (daysBetween(new Date(lastToldAt), now) === 0) return undefined;
  return imageUrl ? '1' : '2';
}
