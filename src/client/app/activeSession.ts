import type { HowToPlaySession } from '#client/sessions/HowToPlaySession';
import type { SingleMatch } from '#client/sessions/SingleMatch';
import type { SpinLabSession } from '#client/sessions/SpinLabSession';

/** What is played now. Each kind offers more than every session does. */
export type ActiveSession =
  | { readonly kind: 'single'; readonly s: SingleMatch }
  | { readonly kind: 'lab'; readonly s: SpinLabSession }
  | { readonly kind: 'tutorial'; readonly s: HowToPlaySession };
