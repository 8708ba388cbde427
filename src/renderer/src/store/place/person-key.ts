/** The storage key for the id of the person who was signed in last. */
export const PERSON_KEY = 'bolm.person.v1';
