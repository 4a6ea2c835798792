/** Times in the operator's own clock, there and back. All are ms since the epoch. */

const dateTime = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeStyle: 'short' });
const date = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium' });
const two = (value: number): string => String(value).padStart(2, '0');

export const formatDateTime = (ms: number): string => dateTime.format(ms);
export const formatDate = (ms: number): string => date.format(ms);

export function clockTime(ms: number): string {
  const time = new Date(ms);
  return `${two(time.getHours())}:${two(time.getMinutes())}`;
}

export function timeOrDate(ms: number): string {
  const isToday = new Date(ms).toDateString() === new Date().toDateString();
  return isToday ? clockTime(ms) : formatDateTime(ms);
}

/** The midnight that begins a day written as YYYY-MM-DD. */
export function parseDay(text: string | undefined): number | undefined {
  return midnight(text, 0);
}

/** The midnight that ends it, however many hours the day has. */
export function dayEnd(text: string | undefined): number | undefined {
  return midnight(text, 1);
}

function midnight(text: string | undefined, daysLater: number): number | undefined {
  const parts = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text ?? '');
  if (!parts) return undefined;
  const [year, month, day] = parts.slice(1).map(Number);
  const begin = new Date(year, month - 1, day);
  begin.setFullYear(year); // years below 100 would count from 1900
  if (begin.getMonth() !== month - 1 || begin.getDate() !== day) return undefined; // such as 31 February
  begin.setDate(day + daysLater);
  return begin.getTime();
}

/** As a date-and-time input holds it. */
export function toLocalDateTime(ms: number | null): string {
  if (ms === null) return '';
  const time = new Date(ms);
  const day = [String(time.getFullYear()).padStart(4, '0'), two(time.getMonth() + 1), two(time.getDate())];
  return `${day.join('-')}T${clockTime(ms)}`;
}

export function fromLocalDateTime(text: string): number | null {
  const time = text ? new Date(text).getTime() : Number.NaN;
  return Number.isNaN(time) ? null : time;
}
