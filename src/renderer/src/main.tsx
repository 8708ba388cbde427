import 'bolm-ui/styles/index.css';
import { bootRenderer } from './app/boot';
import { keepEarlyKey } from './app/early-key';
import { watchInput } from './app/input-mode';
import { keepPressesMeant } from './app/meant-presses';
import { keepUndoOwn } from './app/own-undo';

watchInput();
keepPressesMeant();
keepUndoOwn();
keepEarlyKey();
void bootRenderer();
