import { type Codec, int, listOf, optional, record, required, text } from '../common/record';

/** The stored form of a cache that counts its hits. Its values must be readable from `{}`. */
export const lruCache = <T>(value: Codec<T>) =>
  record({
    hitCount: optional('hitCount', int, 0),
    visitCount: optional('visitCount', int, 0),
    /** The one used last comes first. */
    nodes: optional(
      'nodes',
      listOf(
        record({
          key: required('key', text),
          value: optional('value', value, value.read({})),
          createdAt: optional('createAt', int, 0),
        }),
      ),
      [],
    ),
  });
