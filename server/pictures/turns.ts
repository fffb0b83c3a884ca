/** Lets one after the other do what has the same name. */
export class Turns<Who> {
  readonly #lines = new Map<string, { who: Who; go: () => void }[]>();

  /** Calls `go` when nobody else is at it. */
  take(name: string, who: Who, go: () => void): void {
    const line = this.#lines.get(name) ?? [];
    this.#lines.set(name, line);
    line.push({ who, go });
    if (line.length === 1) go();
  }

  /** Ends a turn, or the wait for it; without a name, all of them. */
  leave(who: Who, name?: string): void {
    for (const [key, line] of this.#lines) {
      if (name !== undefined && name !== key) continue;
      const rest = line.filter((one) => one.who !== who);
      if (rest.length) this.#lines.set(key, rest);
      else this.#lines.delete(key);
      if (line[0]?.who === who) rest[0]?.go();
    }
  }
}
