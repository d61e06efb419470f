import { ctx } from 'expo-router/_ctx';

/** All screens but the developers' own: each is a file by itself, which no start waits for. */
export const screenFiles = (): (() => PromiseLike<unknown>)[] =>
  ctx
    .keys()
    .filter((path) => !path.startsWith('./gallery'))
    .map((path) => () => ctx(path));

/** Fetches the first page for signed-out people, and so what all of these pages share. */
export const entryScreen = async () => void (await ctx('./auth/index.tsx'));
