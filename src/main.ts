/** The page's entry: the operators' console on its own path, the game on all others. Neither loads the other. */

if (/^\/admin\/*$/.test(location.pathname)) {
  void import('#admin/mountAdmin').then(({ mountAdmin }) => {
    mountAdmin(document.body);
    document.getElementById('boot')?.remove();
  });
} else {
  void import('#client/bootPage').then(({ bootPage }) => bootPage());
}
