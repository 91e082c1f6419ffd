// One module for all pages: the later sheets change what the earlier ones set, and a page that shares only some of them
// would get them in another order.
import '@ionic/vue/css/core.css';
import '@ionic/vue/css/normalize.css';
import '@ionic/vue/css/structure.css';
import '@ionic/vue/css/typography.css';
import '@ionic/vue/css/padding.css';
import '@fontsource-variable/inter/wght.css';
import '../toolkit/toolkit.css';
import '../shell/theme.css';
import '../shell/helpers/phone-marks.css';
