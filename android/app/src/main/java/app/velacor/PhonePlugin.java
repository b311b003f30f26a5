package app.velacor;

import android.Manifest;
import android.content.Intent;
import android.content.res.Configuration;
import android.graphics.BitmapFactory;
import android.graphics.Color;
import android.net.Uri;
import android.os.Build;
import android.provider.Settings;
import androidx.core.content.pm.ShortcutInfoCompat;
import androidx.core.content.pm.ShortcutManagerCompat;
import androidx.core.graphics.drawable.IconCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.getcapacitor.annotation.Permission;
import java.io.IOException;
import java.io.InputStream;

/** What the app needs of an Android phone and no other plugin has. `src/shell/phone/android.ts` is its other side. */
@CapacitorPlugin(
    name = "Phone",
    permissions = {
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
