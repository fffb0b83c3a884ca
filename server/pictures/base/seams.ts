/** The pixels to the left, to the right, above and below one, or -1 beyond the picture's edge. */
export const besideOf = (at: number, w: number, length: number): [number, number, number, number] => [
  at % w ? at - 1 : -1,
  (at + 1) % w ? at + 1 : -1,
  at >= w ? at - w : -1,
  at + w < length ? at + w : -1,
];

/** Of each of some pixels the places of its neighbours among them, or -1. */
export function neighbours(inside: readonly number[], w: number, length: number): Int32Array {
  const spots = new Int32Array(length).fill(-1);
  for (const [turn, at] of inside.entries()) spots[at] = turn;
  const beside = new Int32Array(inside.length * 4);
  for (const [turn, at] of inside.entries())
    for (const [way, next] of besideOf(at, w, length).entries()) beside[turn * 4 + way] = spots[next] ?? -1;
  return beside;
}

const [none, atEnd] = [-1, 4];

/**
 * The cheapest way to part pixels in two: 1 for those on the far side. `beside` are their `neighbours`, `bonds` says what it costs
 * when a pixel stays and one of them goes over, `cost` what it costs to go over, or below 0 what it costs to stay.
 * Two trees grow from both ends; where they meet, as much as can flows through, and what is torn off looks for a new branch.
 */
export function partedIn(beside: Int32Array, bonds: Int32Array, cost: Int32Array): Uint8Array {
  const count = cost.length;
  const tree = new Uint8Array(count);
  const parent = new Int8Array(count).fill(none);
  const [stamp, far] = [new Int32Array(count), new Int32Array(count)];
  const [queue, isQueued] = [new Int32Array(count + 1), new Uint8Array(count)];
  let [head, tail, time] = [0, 0, 0];
  const wake = (at: number) => {
    if (isQueued[at]) return;
    isQueued[at] = 1;
    queue[tail] = at;
    tail = tail === count ? 0 : tail + 1;
  };
  for (let at = 0; at < count; at++) {
    if (!cost[at]) continue;
    tree[at] = (cost[at] as number) > 0 ? 1 : 2;
    parent[at] = atEnd;
    far[at] = 1;
    wake(at);
  }
  const torn: number[] = [];

  /** How far a pixel is from its tree's end, or 0 where its branch has been torn off. */
  const rootOf = (from: number): number => {
    let [at, steps] = [from, 0];
    while (stamp[at] !== time) {
      const up = parent[at] as number;
      if (up === none) return 0;
      steps++;
      if (up === atEnd) {
        stamp[at] = time;
        far[at] = 1;
        steps--;
        break;
      }
      at = beside[at * 4 + up] as number;
    }
    const all = steps + (far[at] as number);
    let left = all;
    for (let back = from; stamp[back] !== time; back = beside[back * 4 + (parent[back] as number)] as number) {
      stamp[back] = time;
      far[back] = left--;
    }
    return all;
  };

  const flow = (from: number, way: number) => {
    const to = beside[from * 4 + way] as number;
    let most = bonds[from * 4 + way] as number;
    for (let at = from; ; ) {
      const up = parent[at] as number;
      if (up === atEnd) {
        most = Math.min(most, cost[at] as number);
        break;
      }
      at = beside[at * 4 + up] as number;
      most = Math.min(most, bonds[at * 4 + (up ^ 1)] as number);
    }
    for (let at = to; ; ) {
      const up = parent[at] as number;
      if (up === atEnd) {
        most = Math.min(most, -(cost[at] as number));
        break;
      }
      most = Math.min(most, bonds[at * 4 + up] as number);
      at = beside[at * 4 + up] as number;
    }
    bonds[from * 4 + way] = (bonds[from * 4 + way] as number) - most;
    bonds[to * 4 + (way ^ 1)] = (bonds[to * 4 + (way ^ 1)] as number) + most;
    for (let at = from; ; ) {
      const up = parent[at] as number;
      if (up === atEnd) {
        cost[at] = (cost[at] as number) - most;
        if (!cost[at]) {
          parent[at] = none;
          torn.push(at);
        }
        break;
      }
      const next = beside[at * 4 + up] as number;
      bonds[at * 4 + up] = (bonds[at * 4 + up] as number) + most;
      bonds[next * 4 + (up ^ 1)] = (bonds[next * 4 + (up ^ 1)] as number) - most;
      if (!bonds[next * 4 + (up ^ 1)]) {
        parent[at] = none;
        torn.push(at);
      }
      at = next;
    }
    for (let at = to; ; ) {
      const up = parent[at] as number;
      if (up === atEnd) {
        cost[at] = (cost[at] as number) + most;
        if (!cost[at]) {
          parent[at] = none;
          torn.push(at);
        }
        break;
      }
      const next = beside[at * 4 + up] as number;
      bonds[at * 4 + up] = (bonds[at * 4 + up] as number) - most;
      bonds[next * 4 + (up ^ 1)] = (bonds[next * 4 + (up ^ 1)] as number) + most;
      if (!bonds[at * 4 + up]) {
        parent[at] = none;
        torn.push(at);
      }
      at = next;
    }
  };

  const mend = () => {
    time++;
    while (torn.length) {
      const at = torn.pop() as number;
      const own = tree[at] as number;
      let [best, least] = [none, Number.POSITIVE_INFINITY];
      for (let way = 0; way < 4; way++) {
        const next = beside[at * 4 + way] as number;
        if (next < 0 || tree[next] !== own) continue;
        if (!(own === 1 ? bonds[next * 4 + (way ^ 1)] : bonds[at * 4 + way])) continue;
        const steps = rootOf(next);
        if (steps && steps < least) [best, least] = [way, steps];
      }
      if (best !== none) {
        parent[at] = best;
        stamp[at] = time;
        far[at] = least + 1;
        continue;
      }
      tree[at] = 0;
      for (let way = 0; way < 4; way++) {
        const next = beside[at * 4 + way] as number;
        if (next < 0 || tree[next] !== own) continue;
        if (own === 1 ? bonds[next * 4 + (way ^ 1)] : bonds[at * 4 + way]) wake(next);
        if (parent[next] === (way ^ 1)) {
          parent[next] = none;
          torn.push(next);
        }
      }
    }
  };

  while (head !== tail) {
    const at = queue[head] as number;
    let isMet = false;
    for (let way = 0; way < 4 && tree[at]; way++) {
      const next = beside[at * 4 + way] as number;
      if (next < 0 || !(tree[at] === 1 ? bonds[at * 4 + way] : bonds[next * 4 + (way ^ 1)])) continue;
      if (!tree[next]) {
        tree[next] = tree[at] as number;
        parent[next] = way ^ 1;
        stamp[next] = stamp[at] as number;
        far[next] = (far[at] as number) + 1;
        wake(next);
      } else if (tree[next] !== tree[at]) {
        if (tree[at] === 1) flow(at, way);
        else flow(next, way ^ 1);
        mend();
        isMet = true;
        break;
      }
    }
    if (isMet) continue;
    isQueued[at] = 0;
    head = head === count ? 0 : head + 1;
  }
  return tree.map((side) => (side === 2 ? 1 : 0));
}
