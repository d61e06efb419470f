/*
 * Caches the device's calendar permission and its events as queries, so that components share one
 * answer. Events are read only once the permission is granted, and asking for it updates the
 * cached permission and then refreshes the events.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import type { DeviceCalendarEvent } from '#/records/appointments/block/calendarItem';
import {
  getDeviceCalendarEvents,
  hasDeviceCalendarPermission,
  isDeviceCalendarSupported,
  requestDeviceCalendarPermission,
} from './deviceCalendarEvents';

const PERMISSION_KEY = ['deviceCalendar', 'permission'];
/**
 * The start of each events key; the range's two timestamps follow it.
 */
const EVENTS_KEY = ['deviceCalendar', 'events'];
const EVENTS_STALE_AFTER_MS = 60_000;
/**
 * One shared array keeps the result's identity stable between renders while there are no events.
 */
const NO_EVENTS: readonly DeviceCalendarEvent[] = [];

// These queries ask the device, so they run without a network too.
const networkMode = 'always';

/** Whether the application may read the device's calendars, and a function that asks for permission. */
export const useDeviceCalendarPermission = () => {
  const queries = useQueryClient();
  // Also false until the first answer arrives, and on an unsupported device, where the query never
  // runs.
  const { data: granted = false } = useQuery({
    queryKey: PERMISSION_KEY,
    queryFn: hasDeviceCalendarPermission,
    enabled: isDeviceCalendarSupported,
    networkMode,
  });
  const request = useCallback(async () => {
    const isGranted = await requestDeviceCalendarPermission();
    // Everything that uses the permission sees the answer at once, without another read from the
    // device.
    queries.setQueryData(PERMISSION_KEY, isGranted);
    // Keys match by their beginning, so this covers the cached events of every range.
    void queries.invalidateQueries({ queryKey: EVENTS_KEY });
    return isGranted;
  }, [queries]);
  return { isSupported: isDeviceCalendarSupported, granted, request };
};

type Wanted = { enabled: boolean; startDate: Date; endDate: Date };

/** The events of the device's calendars between two moments. */
export const useDeviceCalendarEvents = ({ enabled, startDate, endDate }: Wanted): readonly DeviceCalendarEvent[] => {
  const { isSupported, granted } = useDeviceCalendarPermission();
  const isWanted = isSupported && enabled && granted;
  const { data = NO_EVENTS } = useQuery({
    queryKey: [...EVENTS_KEY, startDate.getTime(), endDate.getTime()],
    queryFn: () => getDeviceCalendarEvents(startDate, endDate),
    enabled: isWanted,
    staleTime: EVENTS_STALE_AFTER_MS,
    networkMode,
  });
  // A disabled query still returns its cached data, so events would stay visible after being
  // switched off without this check.
  return isWanted ? data : NO_EVENTS;
};
