import { NewerDatabase } from './openDatabase';

/** Opens the database that DATABASE_URL names, or says what to check. The address isn't told: it may hold a password. */
export async function openNamed<T>(open: () => Promise<T>): Promise<T> {
  try {
    return await open();
  } catch (error) {
    if (error instanceof NewerDatabase || !(error instanceof Error)) throw error;
    const reason = error.message || ('code' in error && error.code); // of several tries only the code is told
    throw new Error(`the database can't be used (${reason}). Check DATABASE_URL.`);
  }
}
