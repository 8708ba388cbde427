import 'bolm-ui/styles/index.css';
import { bootRenderer } from './app/boot';
import { watchInput } from './app/input-mode';

watchInput();
void bootRenderer();
