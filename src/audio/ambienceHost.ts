/** What passes between the game, its sound engine and the ambience of a tour city. */

export type TimeOfDay = 'day' | 'dusk' | 'night';

export interface CityAmbienceOptions {
  crowd: number; // how full the venue is, 0 to 1
  timeOfDay: TimeOfDay;
  boss: boolean;
}

export interface AmbienceHost {
  readonly muted: boolean;
  graph(): { ctx: AudioContext; out: AudioNode } | null;
  onChange(listener: () => void): void; // a graph has been made, or the sound was muted or unmuted
  unlock?(): void;
}
