export { redirectSystemPath } from '../library/links/redirectSystemPath';
