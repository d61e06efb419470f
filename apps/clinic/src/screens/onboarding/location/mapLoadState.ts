/**
 * Works out from a map's events whether it is loading, ready or failed. Tile events only set
 * flags, which 'loaded' then weighs; a failure by timeout can still turn into ready, while the
 * other failures last until 'retry'.
 */
type MapFailure = 'style' | 'map' | 'timeout';

export type MapLoadState = {
  status: 'loading' | 'ready' | 'failed';
  /** The number of the current attempt to load the map, from 1. */
  attempt: number;
  reason?: MapFailure;
  tiles?: { loaded: boolean; failed: boolean };
};

export type MapLoadEvent =
  'retry' | 'resource-error' | 'tile-loaded' | 'tile-failed' | 'loaded' | 'style-failed' | 'map-failed' | 'timeout';

export const INITIAL_MAP_LOAD_STATE: MapLoadState = { status: 'loading', attempt: 1 };

const fail = ({ reason: _, ...state }: MapLoadState, reason: MapFailure): MapLoadState => ({
  ...state,
  status: 'failed',
  reason,
});

/**
 * Returns the same object once the flag is set, so further tiles cause no new state.
 */
const noteTile = (state: MapLoadState, flag: 'loaded' | 'failed'): MapLoadState =>
  state.tiles?.[flag] ? state : { ...state, tiles: { loaded: false, failed: false, ...state.tiles, [flag]: true } };

/** A map that comes late is still shown. One whose style or data failed needs another attempt. */
export const mapLoadReducer = (state: MapLoadState, event: MapLoadEvent): MapLoadState => {
  const isBroken = state.status === 'failed' && state.reason !== 'timeout';
  switch (event) {
    case 'retry':
      // Drops the reason and the tile flags, so an earlier attempt's tiles don't count against the
      // new one.
      return { status: 'loading', attempt: state.attempt + 1 };
    case 'resource-error':
      return state;
    case 'tile-loaded':
      return noteTile(state, 'loaded');
    case 'tile-failed':
      return noteTile(state, 'failed');
    case 'loaded': {
      if (isBroken) return state;
      // The map can report 'loaded' although no tile came: 'tile-failed', then 'loaded' ends as
      // failed with reason 'map'.
      if (state.tiles?.failed && !state.tiles.loaded) return fail(state, 'map');
      if (state.status === 'ready') return state;
      const { reason: _, ...rest } = state;
      return { ...rest, status: 'ready' };
    }
    case 'timeout':
      return state.status === 'loading' ? fail(state, 'timeout') : state;
    default:
      return state.status === 'ready' || isBroken ? state : fail(state, event === 'style-failed' ? 'style' : 'map');
  }
};
