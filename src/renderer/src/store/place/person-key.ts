/** Where the page keeps who was signed in last. */
export const PERSON_KEY = 'bolm.person.v1';
