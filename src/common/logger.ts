const levels = {
  trace: { value: 1000, color: 244, write: 'debug' },
  debug: { value: 2000, color: undefined, write: 'log' },
  info: { value: 3000, color: 12, write: 'info' },
  warning: { value: 4000, color: 208, write: 'warn' },
  error: { value: 5000, color: 196, write: 'error' },
  fatal: { value: 6000, color: 199, write: 'error' },
} as const;
export type LogLevel = keyof typeof levels;

const lineLength = 120;
const border = {
  top: `┌${'─'.repeat(lineLength - 1)}`,
  middle: `├${'┄'.repeat(lineLength - 1)}`,
  bottom: `└${'─'.repeat(lineLength - 1)}`,
};
const hiddenFrames = [/\/common\/logger\.ts/, /\/platform\/http\.ts/];

/** Gives a text the colour that its level has in a terminal and in the browser's console. */
export function colored(level: LogLevel, text: string): string {
  const { color } = levels[level];
  return color === undefined ? text : `\u001b[38;5;${color}m${text}\u001b[0m`;
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: that is how colours begin
const withoutColors = (text: string): string => text.replace(/\u001b\[[\d;]*m/g, '');

/** The lines of one log entry, in its box. */
export function formatEntry(level: LogLevel, message: unknown, error?: unknown): string[] {
  const body = String(message).split('\n');
  const details = error === undefined ? [] : [border.middle, ...describeError(error).map((line) => `│ ${line}`)];
  return [border.top, ...body.map((line) => `│ ${line}`), ...details, border.bottom].map((line) =>
    colored(level, line),
  );
}

function describeError(error: unknown): string[] {
  if (!(error instanceof Error)) return [String(error)];
  const stack = error.stack?.split('\n').filter((line) => /^\s+at /.test(line)) ?? [];
  const frames = stack.filter((line) => !hiddenFrames.some((pattern) => pattern.test(line)));
  return [String(error), ...frames.slice(0, 8)];
}

/** Receives every entry besides the console: the debug panel in development builds. */
export const logSinks = new Set<(line: string) => void>();

function write(level: LogLevel, message: unknown, error?: unknown): void {
  // Release builds print nothing; the bundler drops the rest of this function there.
  if (!import.meta.env?.DEV) return;
  try {
    console[levels[level].write](formatEntry(level, message, error).join('\n'));
    const line = withoutColors(error === undefined ? String(message) : `${message} ${error}`);
    for (const sink of logSinks) sink(line);
  } catch (failure) {
    console.error(failure);
  }
}

export const appLogTrace = (message: unknown): void => write('trace', message);
export const appLog = (message: unknown): void => write('debug', message);
export const appLogInfo = (message: unknown): void => write('info', message);
export const appLogWarning = (message: unknown, error?: unknown): void => write('warning', message, error);
export const appLogError = (message: unknown, error?: unknown): void => write('error', message, error);
export const appLogFatal = (message: unknown, error?: unknown): void => write('fatal', message, error);
