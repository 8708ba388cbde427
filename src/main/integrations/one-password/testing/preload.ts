import { testAccount } from './account';
import { installApp } from './app-library';

// Loaded into the running application by `--import`.
installApp(testAccount());
