/*
 * Evaluates `./profile` before `./lifecycle/start`, then starts the application.
 */
import './profile';

import { start } from './lifecycle/start';

start();
