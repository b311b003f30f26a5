package app.velacor;

import android.Manifest;
import android.content.ActivityNotFoundException;
import android.content.ClipData;
import android.content.Intent;
import android.content.res.Configuration;
import android.graphics.BitmapFactory;
import android.graphics.Color;
import android.net.Uri;
import android.os.Build;
import android.provider.Settings;
import androidx.core.content.FileProvider;
import androidx.core.content.pm.ShortcutInfoCompat;
import androidx.core.content.pm.ShortcutManagerCompat;
import androidx.core.graphics.drawable.IconCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import java.io.File;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;

/** What the app needs of an Android phone and no other plugin has. `src/shell/phone/android.ts` is its other side. */
@CapacitorPlugin(
    name = "Phone",
    permissions = {
        @Permission(alias = "call", strings = { Manifest.permission.CALL_PHONE }),
        @Permission(alias = "camera", strings = { Manifest.permission.CAMERA }),
        @Permission(alias = "microphone", strings = { Manifest.permission.RECORD_AUDIO })
    }
)
public class PhonePlugin extends Plugin {

    private boolean dark;
    private Integer ground;

    @Override
    public void load() {
        dark = isDark(getContext().getResources().getConfiguration());
    }

    private static boolean isDark(Configuration phone) {
        return (phone.uiMode & Configuration.UI_MODE_NIGHT_MASK) == Configuration.UI_MODE_NIGHT_YES;
    }

    /** The web view itself hears of the phone's dark mode only when it starts. */
    @Override
    protected void handleOnConfigurationChanged(Configuration phone) {
        paintGround(); // the bridge has just given it the start screen's colour again
        if (dark == isDark(phone)) return;
        dark = !dark;
        JSObject told = new JSObject();
        told.put("dark", dark);
        notifyListeners("darkMode", told);
    }

    /** Asks the phone to put an address of the app on its home screen, with a name and one of the app's own pictures. */
    @PluginMethod
    public void pin(PluginCall call) {
        String address = call.getString("address", "");
        Intent intent = new Intent(Intent.ACTION_VIEW, Uri.parse(address), getContext(), MainActivity.class);
        ShortcutInfoCompat.Builder shortcut = new ShortcutInfoCompat.Builder(getContext(), address)
            .setShortLabel(call.getString("name", ""))
            .setIntent(intent);
        try (InputStream picture = getContext().getAssets().open("public" + call.getString("picture"))) {
            shortcut.setIcon(IconCompat.createWithBitmap(BitmapFactory.decodeStream(picture)));
        } catch (IOException e) {
            shortcut.setIcon(IconCompat.createWithResource(getContext(), R.mipmap.ic_launcher));
        }
        JSObject answer = new JSObject();
        answer.put("asked", ShortcutManagerCompat.requestPinShortcut(getContext(), shortcut.build(), null));
        call.resolve(answer);
    }

    /** Calls a number at once. The user has allowed it before. */
    @PluginMethod
    public void call(PluginCall call) {
        try {
            getActivity().startActivity(new Intent(Intent.ACTION_CALL, Uri.fromParts("tel", call.getString("number"), null)));
            call.resolve();
        } catch (ActivityNotFoundException | SecurityException e) {
            call.reject(e.toString()); // a tablet, for example
        }
    }

    /** Passes a link on: to one app if the phone has it, else to one that the user picks from a list with title and picture. */
    @PluginMethod
    public void share(PluginCall call) {
        Intent card = new Intent(Intent.ACTION_SEND)
            .setType("text/plain")
            .putExtra(Intent.EXTRA_TEXT, call.getString("text"))
            .putExtra(Intent.EXTRA_TITLE, call.getString("title"));
        try {
            getActivity().startActivity(new Intent(card).setPackage(call.getString("app")));
        } catch (ActivityNotFoundException e) {
            try {
                Uri picture = copyOf(call.getString("picture"));
                card.setClipData(ClipData.newRawUri(null, picture));
                card.addFlags(Intent.FLAG_GRANT_READ_URI_PERMISSION);
            } catch (IOException | IllegalArgumentException withoutPicture) {
                // the title alone will do
            }
            getActivity().startActivity(Intent.createChooser(card, null));
        }
        call.resolve();
    }

    /** One of the app's own pictures where other apps may read it. */
    private Uri copyOf(String picture) throws IOException {
        File copy = new File(getContext().getCacheDir(), "shared.png");
        try (InputStream in = getContext().getAssets().open("public" + picture); OutputStream out = new FileOutputStream(copy)) {
            byte[] piece = new byte[16_384];
            for (int length; (length = in.read(piece)) >= 0; ) out.write(piece, 0, length);
        }
        return FileProvider.getUriForFile(getContext(), getContext().getPackageName() + ".fileprovider", copy);
    }

    /** Gives the app's colour to what shows around a page: behind the bars of older web views, and while a keyboard moves. */
    @PluginMethod
    public void paint(PluginCall call) {
        int colour = Color.parseColor(call.getString("colour"));
        getActivity().runOnUiThread(() -> {
            ground = colour;
            paintGround();
            call.resolve();
        });
    }

    private void paintGround() {
        if (ground == null) return;
        getActivity().getWindow().getDecorView().setBackgroundColor(ground);
        getBridge().getWebView().setBackgroundColor(ground);
    }

    /** Opens what the phone's settings hold about this app, or about its messages. */
    @PluginMethod
    public void openSettings(PluginCall call) {
        Intent settings;
        if ("messages".equals(call.getString("about")) && Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) {
            settings = new Intent(Settings.ACTION_APP_NOTIFICATION_SETTINGS)
                .putExtra(Settings.EXTRA_APP_PACKAGE, getContext().getPackageName());
        } else {
            Uri app = Uri.fromParts("package", getContext().getPackageName(), null);
            settings = new Intent(Settings.ACTION_APPLICATION_DETAILS_SETTINGS, app);
        }
        getActivity().startActivity(settings);
        call.resolve();
    }
}
