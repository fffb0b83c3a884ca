/** One value of a record in a log line. */
export function describeValue(value: unknown): string {
  if (value === undefined || value === null) return 'null';
  if (Array.isArray(value)) return `[${value.map(describeValue).join(', ')}]`;
  return String(value);
}

/** A record as log lines show it: its name, then its fields in the order given. */
export function describe(name: string, fields: Record<string, unknown>): string {
  const parts = Object.entries(fields).map(([field, value]) => `${field}: ${describeValue(value)}`);
  return `${name}{${parts.join(', ')}}`;
}
