/** The game's entry, on every path of the site. */

import './elements/base.css';
import { bootPage } from '#client/bootPage';

void bootPage();
