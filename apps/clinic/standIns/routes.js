import { ctx as files } from 'expo-router/_ctx.web';
import { lazyPage } from '../src/components/boundaries/lazyPage';

/**
 * The router's table of files, in which a page that didn't come can be loaded again: the router itself would remember
 * the failure.
 */
const load = (path) => {
  const file = files(path);
  // What is there already is handed over at once.
  const found = file._result ?? file;
  return 'then' in found ? found.catch(() => ({ default: lazyPage(() => files(path)) })) : found;
};

export const ctx = Object.assign(load, files);
