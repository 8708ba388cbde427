/*
 * Loads the styles and calls four input helpers before it starts the renderer, so that they run
 * ahead of it.
 */
import 'bolm-ui/styles/index.css';
import { bootRenderer } from './app/boot';
import { repeatEarlyShortcut } from './app/early-key';
import { ignoreUnintendedInput } from './app/ignore-unintended-input';
import { watchInput } from './app/input-mode';
import { limitUndoToField } from './app/limit-undo-to-field';

watchInput();
ignoreUnintendedInput();
limitUndoToField();
repeatEarlyShortcut();
void bootRenderer();
